#pragma once

#include <memory>

class StoreInHoleItemBase;
class VortElementContainer;

// The geometry of the store's row of slots, which turns like a drum: a slot that leaves at the left is
// squeezed flat and comes back at the far end, and the other way round.
//
// The slots are the children of one container, always ordered by x and one step apart. Whoever turns the drum
// moves the scroll layer around them and calls `update`. At rest that layer stands at 0.
class StoreDrum {
 public:
  static constexpr double ITEM_PADDING = 10;  // between two slots

  StoreDrum(std::shared_ptr<VortElementContainer> scrollLayer, std::shared_ptr<VortElementContainer> slots,
            double step, double windowWidth);

  double step() const { return _step; }
  double iconWidth() const { return _step - ITEM_PADDING; }  // also the x of the front slot at rest
  double contentWidth() const;
  double windowWidth() const { return _windowWidth; }
  bool overflows() const { return contentWidth() > _windowWidth; }

  void layOut();  // every slot to its place, in the order that they have
  void append(const std::shared_ptr<StoreInHoleItemBase>& slot);

  // While the store turns in or out, slots appear and vanish as they pass the left edge. Takes no memory.
  void update(bool showsAndHides);
  // The turn goes into the places of the slots, and the scroll layer is at 0 again. Nothing seems to move.
  void settle();

  // Where the scroll layer has to go for a slot to stand in front.
  enum class Way { Shorter, Left, Right };
  double scrollTarget(const StoreInHoleItemBase& slot, Way way) const;

 private:
  int count() const;
  StoreInHoleItemBase& slotAt(int index) const;
  double position(const StoreInHoleItemBase& slot) const;
  double widthShare(const StoreInHoleItemBase& slot) const;
  void shape(StoreInHoleItemBase& slot) const;

  std::shared_ptr<VortElementContainer> _scrollLayer, _slots;
  double _step, _windowWidth;
};
