/*
 * Hands out a course's layouts in turn. An entry of the course is a finished layout or an id,
 * which makeLayout looks for among the downloaded files first and then among the embedded ones. A
 * document that cannot be read is logged and gives null, so the search goes on; getNextLayout
 * throws when even layout 999 is not to be had.
 */
#include "game/hole/layouts/HoleLayouts.h"

#include <cmath>
#include <stdexcept>

#include "framework/Console.h"
#include "game/core/settings/HoleLayoutsEmbedded.h"
#include "game/hole/layouts/HoleLayout.h"
#include "platform/core/Platform.h"
#include "platform/data/Files.h"

namespace {

constexpr int StandInLayout = 999;

std::shared_ptr<HoleLayout> readDownloaded(int id) {
  const std::string name = HoleLayoutsEmbedded::generatePath(id);
  const Files& files = *Platform::the().files;
  if (!files.exists(Files::Root::Storage, name)) return nullptr;
  Console::info("reading layout from " + files.nativePath(Files::Root::Storage, name));
  const auto document = files.read(Files::Root::Storage, name);
  if (!document) return nullptr;
  try {
    return std::make_shared<HoleLayout>(*document);
  } catch (const std::exception& error) {
    Console::warning(name + " is not used", &error);
    return nullptr;
  }
}

}  // namespace

void HoleLayouts::readLayouts(ValueList& layouts) {
  for (Value& entry : layouts) {
    if (!entry.isNone()) entry = makeLayout(entry);
  }
}

// Works on the caller's own list, whose ids are replaced by layouts, so getNextLayout need not
// read those documents again.
void HoleLayouts::setCourses(ValueList& layouts) {
  readLayouts(layouts);
  *CourseLayouts = layouts;
}

std::shared_ptr<HoleLayout> HoleLayouts::getNextLayout() {
  std::shared_ptr<HoleLayout> layout;
  if (const ValueList& layouts = *CourseLayouts; !layouts.empty()) {
    // An index beyond the list is wrapped first: 5 with 3 layouts gives 2, and the next is 0.
    const auto index = static_cast<std::size_t>(*CurrentLayoutIndex) % layouts.size();
    layout = makeLayout(layouts[index]);
    *CurrentLayoutIndex = static_cast<int>((index + 1) % layouts.size());
  }
  if (!layout) layout = getLayout(StandInLayout);
  if (!layout) throw std::runtime_error("The package has no layouts");
  return layout;
}

std::vector<int> HoleLayouts::getCourseCardCounts() {
  std::vector<int> counts;
  for (const Value& entry : *CourseLayouts) {
    const auto layout = entry.record<HoleLayout>();
    // An entry that is no layout counts 0, so the positions still match the course.
    counts.push_back(layout ? static_cast<int>(layout->Cards.size()) : 0);
  }
  return counts;
}

std::shared_ptr<HoleLayout> HoleLayouts::makeLayout(const Value& entry) {
  if (auto layout = entry.record<HoleLayout>()) return layout;
  if (!isLayoutId(entry)) return nullptr;
  const int id = entry.integer();
  Console::info("makeLayout " + std::to_string(id));
  if (auto layout = readDownloaded(id)) return layout;
  return getLayout(id);
}

std::shared_ptr<HoleLayout> HoleLayouts::getLayout(int id) {
  const auto document = HoleLayoutsEmbedded::Layouts(id);
  if (!document) return nullptr;
  try {
    return std::make_shared<HoleLayout>(*document);
  } catch (const std::exception& error) {
    Console::error("Layout " + std::to_string(id), &error);
    return nullptr;
  }
}

bool HoleLayouts::isLayoutId(const Value& entry) {
  // What is no number reads as -1 and fails the range, as does NaN; 2.5 fails the comparison with
  // its floor.
  const double number = entry.number(-1);
  return number >= 0 && number < HoleLayoutsEmbedded::LayoutCount && number == std::floor(number);
}

void HoleLayouts::load(const std::shared_ptr<HoleDescriptor>&, const Callback<bool>& onComplete) {
  // Nothing is loaded here, so the callback runs before load returns.
  onComplete(true);
}
