/*
 * Keeps an endless row of slots in order while its scroll layer moves. A slot's position in the
 * window is its own x plus that of the layer, and its width, height and shadow all follow from
 * this. After each move update carries slots from one end to the other and shapes them; settle
 * then folds the scroll into the slots.
 */
#include "game/hole/store/StoreDrum.h"

#include <algorithm>
#include <cmath>

#include "game/hole/store/StoreInHoleItemBase.h"

StoreDrum::StoreDrum(std::shared_ptr<VortElementContainer> scrollLayer,
                     std::shared_ptr<VortElementContainer> slots, double step, double windowWidth)
    : _scrollLayer(std::move(scrollLayer)),
      _slots(std::move(slots)),
      _step(step),
      _windowWidth(windowWidth) {}

int StoreDrum::count() const {
  return _slots->numChildren();
}

StoreInHoleItemBase& StoreDrum::slotAt(int index) const {
  return static_cast<StoreInHoleItemBase&>(*_slots->getChildAt(index));
}

double StoreDrum::contentWidth() const {
  // Five slots with a step of 110 take 540, as the last has no gap after it. An empty row gives 0,
  // not -10.
  return std::max(0.0, count() * _step - ITEM_PADDING);
}

double StoreDrum::position(const StoreInHoleItemBase& slot) const {
  return slot.x() + _scrollLayer->x();
}

double StoreDrum::widthShare(const StoreInHoleItemBase& slot) const {
  // With a step of 110, a slot at 100 or beyond has its full width, one at 45 has half, and one at
  // -10 none.
  return std::min(1.0, (position(slot) + ITEM_PADDING) / _step);
}

void StoreDrum::layOut() {
  _scrollLayer->setX(0);
  for (int i = 0; i < count(); ++i) slotAt(i).setX(iconWidth() + i * _step);
  update(false);
}

void StoreDrum::append(const std::shared_ptr<StoreInHoleItemBase>& slot) {
  // The first slot of an empty row makes up for the present scroll, so that it appears at the
  // front place.
  slot->setX(count() > 0 ? slotAt(count() - 1).x() + _step : iconWidth() - _scrollLayer->x());
  _slots->addChild(slot);
}

// Slots go round one way only in one update: one that has just come to the front is never sent back.
void StoreDrum::update(bool showsAndHides) {
  // A step of 110 sends a slot to the far end at -4.5, and the next is then at 105.5 at most,
  // short of the 110 that would bring one back. This needs FlatShare times the step to stay below
  // ITEM_PADDING.
  constexpr double FlatShare = 0.05;
  if (count() == 0) return;
  const int last = count() - 1;
  while (widthShare(slotAt(0)) <= FlatShare) {
    StoreInHoleItemBase& slot = slotAt(0);
    slot.setX(slotAt(last).x() + _step);
    _slots->setChildIndex(&slot, last);
    if (showsAndHides) slot.visible = false;
  }
  while (position(slotAt(0)) >= _step) {
    StoreInHoleItemBase& slot = slotAt(last);
    slot.setX(slotAt(0).x() - _step);
    _slots->setChildIndex(&slot, 0);
    if (showsAndHides) slot.visible = true;
  }
  for (int i = 0; i <= last; ++i) shape(slotAt(i));
}

// A slot at the left edge narrows, sinks and darkens; one beyond the right edge darkens.
void StoreDrum::shape(StoreInHoleItemBase& slot) const {
  const double share = widthShare(slot), halfWidth = slot.itemWidth() / 2;
  slot.setScaleX(share);
  slot.setY((1 - share) * slot.itemHeight() / 2);
  slot.setShadow(share < 1 ? 1 - share : (position(slot) - _windowWidth - halfWidth) / halfWidth);
}

void StoreDrum::settle() {
  // The places must be read before the layer returns to 0: a slot at 210 under a scroll of -110
  // gets x = 100.
  for (int i = 0; i < count(); ++i) slotAt(i).setX(position(slotAt(i)));
  _scrollLayer->setX(0);
}

double StoreDrum::scrollTarget(const StoreInHoleItemBase& slot, Way way) const {
  // To bring a slot at 320 to a front place of 100, the layer goes left to -220.
  const double left = iconWidth() - slot.x(), right = contentWidth() + left;
  if (way == Way::Shorter) return std::abs(left) < std::abs(right) ? left : right;
  return way == Way::Left ? left : right;
}
