#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/store/StoreDrum.h"
#include "game/hole/store/StoreInHoleBase.h"

class FreePowerupContainer;
class HintSign;
class PowerupCard;

// The store as every hole shows it: a drum of slots right of the piles, a pocket for one free card before it,
// and a sign for hints. It puts itself onto the board it is made for.
//
// The drum does one thing at a time: what is asked of it while it turns in or out, or drops a slot, waits.
class StoreInHoleBottom_v2 : public StoreInHoleBase {
 public:
  static constexpr double MAX_SCROLL_TIME = 0.6;  // seconds of a whole turn
  static constexpr double STORE_AVAILABLE_Y = 50, STORE_IN_USE_Y = 90;
  static constexpr double STORE_X_FREE_SLOT_SHOWING = 100;
  static constexpr double FREE_SLOT_X = 455;
  static constexpr double FREE_SLOT_SECONDS = 0.2;  // in which the drum makes room

  using StoreInHoleBase::StoreInHoleBase;
  void setUp() override;
  void cleanup() override;

  void show(const Callback<>& onShow = nullptr) override;
  void hide(const Callback<>& onHide = nullptr) override;
  void closeStore(const Callback<>& onClose = nullptr) override;
  void keepPlace() override;
  bool isComingIn() const override { return _showing && _animating; }
  void enableStore() override;
  void disableStore() override;
  void resetIconStates() override;
  void hideDropdownDialog(const Callback<>& onHideComplete = nullptr) override;
  std::string hint() const;  // empty: none is shown

  const std::shared_ptr<FreePowerupContainer>& freeSlot() const { return _freeSlot; }
  void showFreePowerup(const Callback<>& onShow = nullptr) override;
  void showFreePowerupSlot(const Callback<>& onShow = nullptr);  // the drum makes room
  void hideFreePowerupSlot(const Callback<>& onHide = nullptr);

  // The drum. A scroll that can't start, because another runs or the store is hidden, completes at once.
  double iconWidth() const { return _drum->iconWidth(); }
  bool isTurning() const { return _isBusy || _isScrolling; }
  Point getPolePosition() const override;
  void enableScroll(bool enable);  // for the finger; never for slots that fit the screen
  void showPowerup(int itemId, const Callback<>& onComplete = nullptr) override;
  void scrollToPowerup(const Slot& slot, const Callback<>& onComplete = nullptr,
                       StoreDrum::Way way = StoreDrum::Way::Shorter);
  // To the slot that unlocked last, up to a hole; below 0: of all.
  void scrollToRecentPowerup(int upToHole = -1, const Callback<>& onComplete = nullptr);
  void removeItemFromStore(int itemId, const Callback<>& onComplete = nullptr) override;

  void showStoreItemDialog(int itemId, bool tutorial = false, bool freePowerup = false,
                           const Callback<>& onClose = nullptr) override;
  void showFullscreenItemDialog(int itemId, const Callback<>& onClose = nullptr) override;
  void showBundleItemDialog(const std::string& sku, const Callback<>& onClose = nullptr) override;
  bool isStoreItemDialogShowing() const override;

  // StoreInHoleBottomFlights.cpp. Store and draw pile take no taps from a card's launch to its landing.
  bool movePowerupCardToFreeSlot(int itemId, double startX, double startY, bool tutorial = false) override;
  bool movePowerupCardToStore(int itemId, double startX, double startY, double delay = 0,
                              const std::shared_ptr<VortElement>& icon = nullptr,
                              bool hideStoreOnComplete = false) override;
  bool movePowerupArrayToStore(int itemId, const Icons& icons, double startDelay = 0, double pauseDelay = 0,
                               bool hideStoreOnComplete = false) override;
  bool takesFreeCard(int itemId) const;
  void liftOverStore(const std::shared_ptr<VortElement>& picture);  // onto the board, before the slots

 protected:
  void initStoreItems() override;
  bool consumePowerup() override;
  void showDropdownDialog(const std::string& text) override;

 private:
  void buildDrum();
  void buildFreeSlot();
  void setTutorialPowerup();
  Slot makeSlot(const PremiumItems::Item& item);

  void turn(bool in, const Callback<>& onDone);
  void onScrollUpdate();
  void onCardSnapComplete();
  void onScrolled();
  void closeGap(const Slot& slot, const Callback<>& onComplete);
  void resizeScroll();
  void drumIsFree();
  void sinkTo(double y);
  // Brings the item's slot to the front and opens a dialog, which gets what to call when it has closed.
  void openAtSlot(int itemId, const Callback<const Callback<>&>& open, const Callback<>& onClose);

  // StoreInHoleBottomFlights.cpp
  struct Delivery {
    std::shared_ptr<VortElement> picture;
    Slot slot;
    double delay;
    bool hidesStore;
    Lockout lockout;  // until it has landed
  };
  bool isLockedHere(int itemId) const;
  std::shared_ptr<PowerupCard> launchCard(int itemId, Point start, bool tutorial);
  void animatePowerupToFreeSlot(const std::shared_ptr<PowerupCard>& card, const Lockout& lockout);
  void landInFreeSlot(const std::shared_ptr<PowerupCard>& card, Lockout lockout);
  void addItemToStore(const Delivery& delivery);
  void animateToStore(const Delivery& delivery);
  void animateToStorePowerup(const Delivery& delivery);
  void landInSlot(const Delivery& delivery);
  Slot slotInTheWay(const Slot& target) const;
  void loseCard(const std::shared_ptr<VortElement>& picture, const PremiumItems::Item& item,
                const Callback<>& onGone = nullptr);

  std::shared_ptr<VortElementContainer> _touchContainer, _scrollContainer;
  std::optional<StoreDrum> _drum;
  std::shared_ptr<FreePowerupContainer> _freeSlot;
  std::shared_ptr<HintSign> _hintSign;
  Slot _pendingNewPowerup;  // made for a card in flight, not yet on the drum
  double _screenX = 0, _itemHeight = 0;
  Gate::Hold _noTapsInScroll;
  HoleMotion _inUseMotion, _shiftMotion;

  bool _animating = false;  // turns in or out
  bool _isBusy = false;     // that, or a slot drops out
  bool _isScrolling = false;
  Callback<> _onScrolled;
  std::vector<Callback<>> _waiting;  // for the drum
};
