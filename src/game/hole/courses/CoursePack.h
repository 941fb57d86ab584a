#pragma once

#include <memory>
#include <string>

#include "platform/data/Value.h"

class CourseDescriptor;

// Reads course descriptions: each makes a course with all its holes and their rules.
class CoursePack {
 public:
  CoursePack() = delete;

  // A file of the storage or the package, at once: the player's current hole depends on it.
  static void buildCourse(const std::string& fileName);
  // One of data/courses, by its name, at once.
  static void buildPackagedCourse(const std::string& name);
  // Throws std::runtime_error for a malformed description; what was built before stays.
  static std::shared_ptr<CourseDescriptor> buildCourseFromJSON(const ValueMap& obj);
};
