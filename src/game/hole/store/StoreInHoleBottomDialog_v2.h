#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"

class CountBadge;
class InAppProduct;
class VortTextRendered;

// The board that rises over the store when the player picks a power-up: its card, its name and what it does,
// with the count, a price or a lock on the card.
class StoreInHoleBottomDialog_v2 : public StoreInHoleItemDialogBase {
 public:
  static constexpr double SHOW_TIME = 0.4;

  // freePowerup: for the card of the free slot, which has no count, price or lock.
  explicit StoreInHoleBottomDialog_v2(const PremiumItems::Item& item, bool tutorial = false,
                                      const Callback<>& onClose = nullptr, bool freePowerup = false);
  void setUp() override;
  bool isLocked() const;  // for the hole in play

 protected:
  virtual bool isForSale() const { return true; }
  void setCount(bool animate = true) override;
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

 private:
  void buildTexts(Point recess, double recessHeight);
  void buildDescription(const Rect& box);
  void buildIcon(double panelHeight);
  void buildBuyBadge(double y);
  void buildLock(Point place);
  void buildCloseButton(Point recess);

  void setUnusableIconState();
  void showCount();
  void hideCount();
  void showAddQuantitySign();
  void hideAddQuantitySign();

  void updatePrice(const InAppProduct& product);
  void onPurchasePressed();
  void showOffer();
  void buyItem();
  void onPurchaseComplete(bool success);

  const bool _freePowerup;
  std::shared_ptr<VortElementContainer> _iconContainer, _buyBadge;
  std::shared_ptr<VortImage> _icon;
  std::shared_ptr<VortImage> _buyBadgeFace;
  std::shared_ptr<VortTextRendered> _priceText;
  std::shared_ptr<CountBadge> _countBadge;
  Motion _entry, _countMotion, _buyMotion;
};
