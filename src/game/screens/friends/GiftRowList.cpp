/*
 * Stacks the rows, keeps their total height in _contentHeight and moves them as one behind a fixed
 * window. setY also decides which rows are visible and tells those that they are in sight.
 * scrollIn waits, slides and ends in land, which turns on dragging; showAtOnce goes there
 * directly. Each motion begins with standStill, so that no timer, slide or drag of the one before
 * moves the list as well.
 */
#include "game/screens/friends/GiftRowList.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "game/kit/ui/TouchScroll.h"

namespace {

constexpr int RowGap = 10;
// The window reaches from 180 to 564, a little beyond the viewport's 185 to 555.
constexpr double ClipTop = GiftRowList::SCROLL_Y - 5, ClipHeight = GiftRowList::VIEWPORT_HEIGHT + 14;

}  // namespace

void GiftRowList::setUp() {
  name = "list";
  setX(SCROLL_X);
  setY(SCROLL_Y);
}

void GiftRowList::addRow(const std::shared_ptr<GiftRow>& row) {
  constexpr int SecondColumn = 364;
  // Rows of 83 go to y 0, again 0 in the second column, then 93. The count takes in all rows, so
  // an odd number of full ones ahead would upset the pairs.
  const bool isSecond = row->getWidth() == GiftRow::HalfWidth && _rows.size() % 2 == 1;
  row->setX(isSecond ? SecondColumn : 0);
  row->setY(isSecond ? _rows.back()->y() : _contentHeight);
  row->visible = false;
  if (!isSecond) _contentHeight += row->getHeight() + RowGap;
  _rows.push_back(addChild(row));
}

// The rows below make room; but what the window shows doesn't move for a row above it.
void GiftRowList::insertRow(int index, const std::shared_ptr<GiftRow>& row) {
  const int room = row->getHeight() + RowGap;
  const auto place = _rows.begin() + index;
  const double top = place == _rows.end() ? _contentHeight : (*place)->y();
  std::for_each(place, _rows.end(), [&](const auto& below) { below->setY(below->y() + room); });
  row->setY(top);
  _rows.insert(place, addChildAt(row, index));
  _contentHeight += room;
  TouchScroll::setContentHeight(self(this), _contentHeight);
  // With the list at 85 and a room of 110, a new first row lies above 185, so the list moves to
  // -25 and the rows below seem to stand still. Without a shift, setY still runs, to work out anew
  // which rows are visible.
  setY(y() + top < SCROLL_Y ? y() - room : y());
}

void GiftRowList::removeRows() {
  standStill();
  removeChildren();
  _rows.clear();
  _contentHeight = 0;
}

void GiftRowList::cleanUpRows() {
  // A row's cleanup takes it off the list's children but leaves _rows alone, so the loop stays
  // valid.
  for (const auto& row : _rows) row->cleanup();
  removeRows();
}

// Motion.

void GiftRowList::standStill() {
  TimeMan::cancelCall(bind(&GiftRowList::startScrollingIn));
  _slide.halt();
  TouchScroll::clearTouchScroll(self(this));
}

void GiftRowList::scrollIn(const Callback<>& onLanded) {
  constexpr double WaitSeconds = 0.1;
  standStill();
  _onLanded = onLanded.weak();
  // The list's lower end is now at 0, above the window, so it starts unseen.
  setY(-_contentHeight);
  TimeMan::callAfter(bind(&GiftRowList::startScrollingIn), WaitSeconds);
}

void GiftRowList::startScrollingIn() {
  constexpr double Seconds = 0.3;
  _slide = GenericEaser::ease(self(this), Seconds, GenericEaser::DEACCEL, bind(&GiftRowList::land))
               ->addProp("y", y(), SCROLL_Y);
}

void GiftRowList::showAtOnce() {
  standStill();
  setY(SCROLL_Y);
  land();
}

void GiftRowList::land() {
  // Emptied before the call, so a callback that starts another scroll keeps the new one. If
  // showAtOnce cuts a scrollIn short, the waiting callback still runs here.
  std::exchange(_onLanded, nullptr)();
  TouchScroll::setTouchScroll(self(this), VIEWPORT_HEIGHT, _contentHeight, _dragArea.lock());
}

void GiftRowList::scrollOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  standStill();
  _onLanded = nullptr;
  // The target is 185 + 370 + 10 = 565, just past the window's lower edge at 564.
  _slide = GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL, onGone.weak())
               ->addProp("y", y(), SCROLL_Y + VIEWPORT_HEIGHT + RowGap);
}

// The window.

void GiftRowList::clipTo(double parentY) {
  setScissorRect(Rect{0, parentY + ClipTop, static_cast<double>(AppBase::VisibleWidth), ClipHeight});
}

bool GiftRowList::isInWindow(double top, double bottom) const {
  return y() + bottom >= ClipTop && y() + top <= ClipTop + ClipHeight;
}

void GiftRowList::setY(double y) {
  VortElementContainer::setY(y);
  for (const auto& row : _rows) {
    row->visible = isInWindow(row->y(), row->y() + row->getHeight());
    if (row->visible) row->onInSight();
  }
}

VortElement* GiftRowList::hitTest(double localX, double localY) {
  // A row half in sight is still whole underneath, so a press on its clipped part has to be turned
  // away here.
  return isInWindow(localY, localY) ? VortElementContainer::hitTest(localX, localY) : nullptr;
}

VortElement* GiftRowList::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  return isInWindow(localY, localY) ? VortElementContainer::handleMouseEvent(event, localX, localY) : nullptr;
}
