/*
 * Builds a course from a file or from values already read, first the course itself and then its
 * holes. The two file readers share buildFromText, which logs whatever is thrown and goes on,
 * while buildCourseFromJSON passes exceptions to its caller.
 */
#include "game/hole/courses/CoursePack.h"

#include <stdexcept>

#include "framework/Console.h"
#include "game/core/settings/GameSettings.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/GameAssets.h"
#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

void buildFromText(const std::string& text, const std::string& name) {
  try {
    const auto json = parseJson(text);
    // A file that can't be read arrives as empty text, which is not valid JSON, and so ends in the
    // same log entry.
    if (!json) throw std::runtime_error("no JSON");
    CoursePack::buildCourseFromJSON(valueFromJson(*json).map());
  } catch (...) {
    Console::errorInCatch("invalid course JSON " + name);
  }
}

}  // namespace

void CoursePack::buildCourse(const std::string& fileName) {
  const auto bytes = Platform::the().files->readUrl(GameAssets::assetFilenameToURL(fileName));
  buildFromText(bytes ? toText(*bytes) : "", fileName);
}

void CoursePack::buildPackagedCourse(const std::string& name) {
  const auto bytes = Platform::the().files->read(Files::Root::Package, "data/courses/" + name + ".json");
  buildFromText(bytes ? toText(*bytes) : "", name);
}

std::shared_ptr<CourseDescriptor> CoursePack::buildCourseFromJSON(const ValueMap& obj) {
  if (obj.empty()) return nullptr;
  const auto course = CourseDescriptor::buildFromJSON(obj);
  for (const Value& hole : obj["holes"].list()) HoleDescriptor::buildFromJSON(course->id(), hole.map());
  // A second pass, so that the checks start when the last hole of the description has been built.
  for (const auto& hole : course->holes()) GameSettings::verifyHoleData(hole->id);
  return course;
}
