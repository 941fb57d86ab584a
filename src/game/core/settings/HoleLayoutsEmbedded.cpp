/*
 * Finds the packaged documents by name and returns their text unparsed. Each call goes to the file
 * system; nothing is kept here.
 */
#include "game/core/settings/HoleLayoutsEmbedded.h"

#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"
#include "platform/data/Files.h"

namespace {

constexpr const char* HolesFile = "data/hole_layouts.json";

std::string layoutFile(int id) {
  return "data/" + HoleLayoutsEmbedded::generatePath(id);
}

std::optional<std::string> readPackaged(const std::string& name) {
  const auto bytes = Platform::the().files->read(Files::Root::Package, name);
  return bytes ? std::optional(toText(*bytes)) : std::nullopt;
}

}  // namespace

std::string HoleLayoutsEmbedded::generatePath(int id) {
  const std::string digits = std::to_string(id);
  // Pads to three digits: 7 becomes "007", 42 "042". The size is tested first because 3 - size is
  // unsigned and would wrap for ids of four digits.
  return "layouts/Tarvo" + std::string(digits.size() < 3 ? 3 - digits.size() : 0, '0') + digits +
         "_layout.json";
}

bool HoleLayoutsEmbedded::hasLayout(int id) {
  // The range test comes first, so an id outside 0 to 999 costs no look at the package.
  return id >= 0 && id < LayoutCount && Platform::the().files->exists(Files::Root::Package, layoutFile(id));
}

std::optional<std::string> HoleLayoutsEmbedded::Layouts(int id) {
  return id >= 0 && id < LayoutCount ? readPackaged(layoutFile(id)) : std::nullopt;
}

std::string HoleLayoutsEmbedded::HoleLayouts() {
  return readPackaged(HolesFile).value_or("");
}
