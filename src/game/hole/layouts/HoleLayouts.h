#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/hole/OfHole.h"
#include "platform/core/Callback.h"
#include "platform/data/Value.h"

class HoleDescriptor;
class HoleLayout;

// The tableaus of the hole in play, in their order, and the way from a layout's id to the layout. A
// downloaded document replaces the packaged one of the same id.
//
//   HoleLayouts::setCourses(hole->layout());
//   const auto layout = HoleLayouts::getNextLayout();   // after the last comes the first again
class HoleLayouts {
 public:
  HoleLayouts() = delete;

  // Replaces the ids of a list by the layouts themselves. In the hole settings they are so read once, until
  // new settings arrive.
  static void readLayouts(ValueList& layouts);
  static void setCourses(ValueList& layouts);  // reads them, too
  static inline OfHole<ValueList> CourseLayouts;
  static inline OfHole<int> CurrentLayoutIndex;  // of the next one

  static void resetLayoutIndex() { *CurrentLayoutIndex = 0; }
  static std::shared_ptr<HoleLayout> getNextLayout();
  static int getCourseLength() { return static_cast<int>(CourseLayouts->size()); }
  static std::vector<int> getCourseCardCounts();  // 0 for an entry that is no layout

  // An entry of such a list: an id from 0 to 999, or a layout. None for all else.
  static std::shared_ptr<HoleLayout> makeLayout(const Value& entry);
  static bool isLayoutId(const Value& entry);
  // Always the packaged one, or none.
  static std::shared_ptr<HoleLayout> getLayout(int id);

  // Layouts are read when the board sets the hole's list: there is nothing to wait for.
  static void load(const std::shared_ptr<HoleDescriptor>& hole, const Callback<bool>& onComplete);
};
