#pragma once

#include <memory>
#include <vector>

#include "game/hole/achievements/Achievements.h"
#include "renderer/elements/VortElementContainer.h"

class AchievementListItem;

// The rows of the achievements dialog, in two columns. Its y is the scroll position: only the rows near the
// window are in the scene and have a texture.
class AchievementList : public VortElementContainer {
 public:
  static constexpr int ENTRY_HEIGHT = 116;
  static constexpr int VIEWPORT_Y = 60, VIEWPORT_HEIGHT = 440;  // the window, in the dialog

  void setRows(const Achievements::List& achievements);
  bool isEmpty() const { return _rows.empty(); }
  int contentHeight() const;

  void setY(double y) override;
  void cleanup();

  // What is clipped away of a row takes no tap.
  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;

 private:
  bool isInWindow(double localY) const;

  std::vector<std::shared_ptr<AchievementListItem>> _rows;
};
