#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/hole/HoleTime.h"
#include "renderer/elements/VortElementContainer.h"

class BlockerGlow;
class PowerupCard;
class StoreInHoleBottom_v2;

// The pocket beside the store that holds one free power-up card. The card stands for one free unit of its
// item; a press on it opens the item's dialog. The origin is the middle of the lower edge.
class FreePowerupContainer : public VortElementContainer {
 public:
  static constexpr double HIDDEN_Y = 200;

  explicit FreePowerupContainer(const std::shared_ptr<StoreInHoleBottom_v2>& store) : _store(store) {}
  void setUp() override;
  void cleanup();

  const std::shared_ptr<PowerupCard>& card() const { return _card; }
  bool occupied() const { return _card != nullptr; }  // also while a used card flies away
  bool holdsUnused(int itemId) const;
  Point getWorldDestinationPoint() const;  // where a card lands, in pixels

  // Grants the unit. False: no room, or the item is not to be had for free here. Completes in either case.
  bool addFreeItem(const std::shared_ptr<PowerupCard>& card, const Callback<>& onComplete = nullptr);
  bool consumePowerup();
  void showDialog();

  void show(const Callback<>& onShow = nullptr);
  void hide(const Callback<>& onHide = nullptr);
  void close();  // the card is blown away; its unit lapses with the hole
  void showBlocker();
  void hideBlocker();

 private:
  std::shared_ptr<StoreInHoleBottom_v2> store() const;  // none once its hole is over
  void onPress();
  void ensureFreeUnit();
  void sendCardAway();
  void cardGone();

  std::weak_ptr<StoreInHoleBottom_v2> _store;
  std::shared_ptr<VortElementContainer> _holder, _cardContainer;
  std::shared_ptr<BlockerGlow> _blocker;
  std::shared_ptr<PowerupCard> _card;
  Gate::Hold _noTaps;  // on the store, while the card gives under the finger
  HoleMotion _slide, _dip;
  bool _isCardLeaving = false;
};
