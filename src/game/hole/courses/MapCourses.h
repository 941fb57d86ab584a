#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/core/Callback.h"

class CourseDescriptor;
class HoleDescriptor;

// All courses and their holes, by id. Courses 1 to 5 and the daily course are packaged (data/courses); more
// come in downloaded packs.
class MapCourses {
 public:
  MapCourses() = delete;

  static constexpr int MAX_PROGRESSION_HOLE_ID = 999999;  // tournament and daily holes and courses lie above
  static constexpr int MAP_HOLES_PER_COURSE = 18;

  static inline int MaxHoleID = 1;  // of the progression
  static inline int MaxCourseID = 1;

  // Builds them once in a run. Every call is answered when all sheets of the courses are described.
  static void init(const Callback<>& onComplete);

  static void addCourse(const std::shared_ptr<CourseDescriptor>& course);
  static void addHole(const std::shared_ptr<HoleDescriptor>& hole);

  // None when unknown.
  static std::shared_ptr<CourseDescriptor> getCourseByID(int id);
  static std::shared_ptr<HoleDescriptor> getHoleByID(int id);
  // The world map, from its first hole on, up to the first course that is missing.
  static std::vector<std::shared_ptr<CourseDescriptor>> getSortedCourses();

  static void forgetRun();  // as at program start, for tests
};
