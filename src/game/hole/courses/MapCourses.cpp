/*
 * Keeps all courses in one registry by id, along with the highest hole and course of the
 * progression. init fills it once, first with the packaged courses and then with the downloaded
 * ones. A course must be added before its holes, since addHole drops a hole whose course it can't
 * find. Adding only raises the two limits; getSortedCourses sets them anew from the courses that
 * follow on without a gap.
 */
#include "game/hole/courses/MapCourses.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/CoursePack.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/Downloads.h"
#include "game/kit/assets/Textures.h"

namespace {

using Course = std::shared_ptr<CourseDescriptor>;

constexpr const char* BuiltInCourses[] = {"course_1", "course_2", "course_3",
                                          "course_4", "course_5", "course_daily"};

struct Registry {
  std::map<int, Course> courses;
  bool isBuilt = false;
};

Registry& registry() {
  static Registry courses;
  return courses;
}

}  // namespace

void MapCourses::init(const Callback<>& onComplete) {
  // Marked as built before the work starts, so neither a failure nor a call from within builds
  // twice. After an error the courses added so far remain.
  if (!std::exchange(registry().isBuilt, true)) {
    try {
      for (const char* course : BuiltInCourses) CoursePack::buildPackagedCourse(course);
      Downloads::buildDownloadedCourses();
    } catch (...) {
      Console::errorInCatch("error reading course data");
    }
  }
  if (Textures::LoadCount == 0) return onComplete();
  // The earlier callback is kept and runs first, so several calls made during loading are all
  // answered.
  Textures::OnComplete = [earlier = Textures::OnComplete, onComplete] {
    earlier();
    onComplete();
  };
}

void MapCourses::addCourse(const Course& course) {
  registry().courses[course->id()] = course;
  const bool isOnMap =
      !course->isTournament() && course->id() <= MAX_PROGRESSION_HOLE_ID;  // the daily one is not
  if (isOnMap) MaxCourseID = std::max(MaxCourseID, course->id());
}

void MapCourses::addHole(const std::shared_ptr<HoleDescriptor>& hole) {
  const Course course = getCourseByID(hole->courseID);
  if (!course) return;
  course->addHole(hole);
  if (hole->id <= MAX_PROGRESSION_HOLE_ID) MaxHoleID = std::max(MaxHoleID, hole->id);
}

Course MapCourses::getCourseByID(int id) {
  const auto found = registry().courses.find(id);
  return found != registry().courses.end() ? found->second : nullptr;
}

std::shared_ptr<HoleDescriptor> MapCourses::getHoleByID(int id) {
  // Goes through the courses by rising id, so the lowest course wins if two hold the same hole id.
  for (const auto& [courseId, course] : registry().courses) {
    if (auto hole = course->getHole(id)) return hole;
  }
  return nullptr;
}

std::vector<Course> MapCourses::getSortedCourses() {
  std::vector<Course> courses;
  for (const auto& [id, course] : registry().courses) {
    if (course->hasMap() && !course->isTournament()) courses.push_back(course);
  }
  std::stable_sort(courses.begin(), courses.end(),
                   [](const Course& a, const Course& b) { return a->sortVal() < b->sortVal(); });

  // Both limits are worked out afresh: a course that comes late may close a gap.
  int nextHole = 1;
  for (std::size_t i = 0; i < courses.size(); ++i) {
    const auto& holes = courses[i]->holes();
    // A course without holes stays in the list and doesn't break the chain.
    if (holes.empty()) continue;
    // With holes 1 to 18, 19 to 36 and 55 to 72, the third course is cut off and MaxHoleID becomes
    // 36.
    if (holes.front()->id != nextHole) {
      courses.resize(i);
      break;
    }
    nextHole = holes.back()->id + 1;
  }
  if (courses.empty()) return courses;
  MaxHoleID = nextHole - 1;
  MaxCourseID = std::ranges::max(courses, {}, &CourseDescriptor::id)->id();
  return courses;
}

void MapCourses::forgetRun() {
  registry() = Registry();
  MaxHoleID = MaxCourseID = 1;
}
