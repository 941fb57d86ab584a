#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "renderer/elements/VortElementContainer.h"

class PlayerItemsEvent;
class StoreInHoleBase;

// A slot of the store: one item, with its counts and its presses. The kinds of slot draw it, left of its
// origin and above it.
class StoreInHoleItemBase : public VortElementContainer {
 public:
  static constexpr double MAX_SHADOW_ALPHA = 0.7;

  StoreInHoleItemBase(const PremiumItems::Item& item, const std::shared_ptr<StoreInHoleBase>& store);
  void setUp() override;
  virtual void cleanup();

  const PremiumItems::Item& item() const { return _item; }
  int itemID() const { return _item.item_id(); }
  virtual std::string sku() const { return _item.sku(); }
  int unlocksAt() const;  // an item without such a hole comes after all others
  virtual bool isLocked() const;
  double itemWidth() const { return _itemWidth; }
  double itemHeight() const { return _itemHeight; }

  int count() const;
  virtual int purchasedCount() const;  // what the slot shows
  virtual int freeCount() const;
  bool hasFreeItem() const { return freeCount() > 0; }
  void addQuantity(int quantity);  // free units

  bool inUse = false;  // its item is the power-up at work

  virtual void showDialog() {}  // what a press opens
  virtual bool consumePowerup() { return false; }
  // A card has landed on the slot: it counts as a free unit, and the picture goes.
  void addFreeItem(const std::shared_ptr<VortElement>& picture, const Callback<>& onComplete = nullptr);

  // The slot follows the inventory unless it is paused. It does not catch up by itself.
  virtual void setDisplay(bool /*animate*/ = true) {}
  void pauseDisplayUpdate() { _isDisplayPaused = true; }
  void unpauseDisplayUpdate(bool updateDisplay = true);
  bool isDisplayPaused() const { return _isDisplayPaused; }

  // force: glows also when it is empty; and only a forced call takes the request back.
  virtual void setAttention(bool /*enabled*/, bool /*force*/ = false) {}
  virtual void showBlocker() {}
  virtual void hideBlocker() {}
  void setShadow(double darkness);
  // Gives under a card and comes back. A dip under way ends first.
  void bounceItem(double bounceDist = 15, double bounceTime = 0.15, const Callback<>& onComplete = nullptr);

 protected:
  std::shared_ptr<StoreInHoleBase> store() const;  // none once its hole is over
  void onItemUsed();

  std::shared_ptr<VortElementContainer> _iconContainer;  // the kinds draw into it; it takes the presses
  double _itemWidth = 0, _itemHeight = 0;

 private:
  void onCountUpdate(PlayerItemsEvent& event);
  double pointerX() const;
  void onMouseDown();
  void onMouseUp();
  void onIconPressed();

  PremiumItems::Item _item;
  std::weak_ptr<StoreInHoleBase> _store;
  std::shared_ptr<VortElementContainer> _dipContainer;
  std::optional<double> _mouseDownX;
  HoleMotion _bounce;
  double _shadow = 0;
  bool _isDisplayPaused = false;
};
