#pragma once

#include <memory>
#include <vector>

#include "framework/easing/Motion.h"
#include "game/screens/friends/GiftRow.h"

// The rows of the lives dialog, which scroll under its window. Rows of half width stand two abreast. Only
// those in the window are drawn and take taps.
class GiftRowList : public VortElementContainer {
 public:
  // The window, in the coordinates around the list.
  static constexpr int SCROLL_X = 76, SCROLL_Y = 185, VIEWPORT_HEIGHT = 370;

  // dragArea: where a press starts a drag.
  explicit GiftRowList(const std::shared_ptr<EventDispatcher>& dragArea) : _dragArea(dragArea) {}
  void setUp() override;

  void addRow(const std::shared_ptr<GiftRow>& row);
  // A row of full width, which may come while the player looks at the others.
  void insertRow(int index, const std::shared_ptr<GiftRow>& row);
  void removeRows();  // and stands still
  void cleanUpRows();

  // Each ends what the list was doing. After the first two it can be dragged.
  void scrollIn(const Callback<>& onLanded);  // from above, a moment from now
  void showAtOnce();
  void scrollOut(const Callback<>& onGone);

  void clipTo(double parentY);  // on the screen

  void setY(double y) override;
  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;

 private:
  void standStill();
  void startScrollingIn();
  void land();
  bool isInWindow(double top, double bottom) const;

  std::weak_ptr<EventDispatcher> _dragArea;
  std::vector<std::shared_ptr<GiftRow>> _rows;
  int _contentHeight = 0;
  Motion _slide;
  Callback<> _onLanded;
};
