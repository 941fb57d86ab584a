/*
 * Lays out achievement rows in two columns and keeps in the scene only those near the window.
 * setRows makes the rows without adding them; setY then decides which ones enter or leave, so
 * nothing is seen until the list is moved after setRows. Taps are tested against the window too,
 * after a change from the list's coordinates to the dialog's.
 */
#include "game/screens/achievements/AchievementList.h"

#include <algorithm>

#include "game/screens/achievements/AchievementListItem.h"

namespace {

constexpr int ListColumns = 2;

}  // namespace

void AchievementList::setRows(const Achievements::List& achievements) {
  constexpr int ColumnWidth = 390;
  for (const auto& achievement : achievements) {
    // Index 3, for example, gets x 390 and y 116. A further call would go on after the rows
    // already there.
    const int index = static_cast<int>(_rows.size());
    const auto& row = _rows.emplace_back(make<AchievementListItem>(*achievement));
    row->setX(index % ListColumns * ColumnWidth);
    row->setY(index / ListColumns * ENTRY_HEIGHT);
  }
}

int AchievementList::contentHeight() const {
  constexpr int Margin = 20;
  // Lines are rounded up: 5 rows make (5 + 1) / 2 = 3 lines, and 20 + 3 * 116 = 368.
  return Margin + (static_cast<int>(_rows.size()) + ListColumns - 1) / ListColumns * ENTRY_HEIGHT;
}

// Rows are shown in a band that begins a little above the window, and kept for two lines beyond it.
void AchievementList::setY(double y) {
  constexpr int AboveWindow = 50, KeptBeyond = 2 * ENTRY_HEIGHT;
  VortElementContainer::setY(y);
  // The band in the list's own coordinates: at y -140 it runs from 150 to 640.
  const int top = static_cast<int>(VIEWPORT_Y - AboveWindow - y),
            bottom = top + AboveWindow + VIEWPORT_HEIGHT;
  for (const auto& row : _rows) {
    // The distance from the band, zero or less when the row touches it. With the band at 150 to
    // 640, a row at 0 is 34 outside: hidden, but kept, as 34 is not above 232.
    const double outside = std::max(row->y() - bottom, top - (row->y() + ENTRY_HEIGHT));
    row->visible = outside <= 0;
    if (row->visible && !row->parent()) row->enter(*this);
    if (outside > KeptBeyond && row->parent()) row->leave();
  }
}

void AchievementList::cleanup() {
  // Goes through _rows and not the children, since rows outside the scene may still hold a card.
  for (const auto& row : _rows) row->cleanup();
  _rows.clear();
}

bool AchievementList::isInWindow(double localY) const {
  // At y -140, a localY of 150 gives -50 and is refused, while 250 gives 50 and is let through.
  const double belowTop = y() + localY - VIEWPORT_Y;
  return belowTop >= 0 && belowTop <= VIEWPORT_HEIGHT;
}

VortElement* AchievementList::hitTest(double localX, double localY) {
  return isInWindow(localY) ? VortElementContainer::hitTest(localX, localY) : nullptr;
}

VortElement* AchievementList::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  return isInWindow(localY) ? VortElementContainer::handleMouseEvent(event, localX, localY) : nullptr;
}
