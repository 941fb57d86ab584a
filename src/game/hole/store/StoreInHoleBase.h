#pragma once

#include <memory>
#include <vector>

#include "platform/core/Callback.h"

class GameCard;
class PremiumPowerupBase;
class VortElement;

// The shelf of power-ups under the board of a hole. It is not there yet: nothing is shown, owned or used.
class StoreInHoleBase : public Object {
 public:
  void show() {}
  void closeStore() {}
  void cleanup() {}
  bool isLocked() const { return true; }

  bool isPowerupActive() const { return false; }                                   // one waits for its target
  bool setPowerupHit(const std::shared_ptr<GameCard>& /*card*/) { return false; }  // true: it took the card

  void showPowerup(int /*itemId*/) {}
  void showAttention() {}
  void hideAttention() {}
  bool isStoreItemDialogShowing() const { return false; }
  bool isStoreItemInUse(int /*itemId*/) const { return false; }
  void setStoreItemInUse(bool /*inUse*/, int /*itemId*/) {}

  // For the power-ups.
  std::shared_ptr<PremiumPowerupBase> currPowerup() const { return nullptr; }
  void resetCurrentPowerup() {}
  void enableStore() {}
  void queueDropdownTutorialDialog(int /*itemId*/) {}
  void queueDropdownLockedDialog(int /*itemId*/) {}
  void queueDropdownUnavailableDialog(int /*itemId*/) {}
  void queueDropdownBurnDialog(int /*itemId*/) {}
  void hideDropdownDialog() {}

  // For the streak meter.
  bool movePowerupArrayToStore(int /*itemId*/, const std::vector<std::shared_ptr<VortElement>>& /*icons*/,
                               double /*startDelay*/ = 0, double /*pauseDelay*/ = 0,
                               bool /*hideStoreOnComplete*/ = false) {
    return false;
  }

  // False: the store can't take the item.
  bool movePowerupCardToFreeSlot(int /*itemId*/, double /*x*/, double /*y*/, bool /*tutorial*/ = false) {
    return false;
  }
};
