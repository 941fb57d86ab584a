#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/core/player/PremiumItems.h"
#include "game/kit/ui/DialogBase.h"

class PlayerItemsEvent;
class StoreInHoleBase;
class VortTarget;

// Base of the dialog that is open while a power-up waits for its target; one at a time. Showing it starts the
// item's power-up. The cards stay tappable, the draw pile does not, and a tap anywhere else closes it.
//
// When it closes, a power-up that was not used hides its preview first. Then the input comes back, onClose is
// told, and the dialog leaves. It stays while a purchase is under way.
class StoreInHoleItemDialogBase : public DialogBase {
 public:
  // For the store of the hole in play. tutorial: only using the power-up closes it.
  StoreInHoleItemDialogBase(const PremiumItems::Item& item, bool tutorial, const Callback<>& onClose);
  void setUp() override;

  // A dialog is the open one from its making to the end of its `close`.
  static std::shared_ptr<StoreInHoleItemDialogBase> dialog();
  static bool isShowing() { return dialog() != nullptr; }
  static bool isOpenDialogClosing();
  static void closeOpenDialog();
  static void closeWithTableau();   // its targets are gone; a purchase may end first
  static void discardOpenDialog();  // with the hole: at once, whatever it is doing

  const PremiumItems::Item& item() const { return _item; }
  int count() const;
  virtual int purchased() const;  // what the dialog shows
  virtual int free() const;

 protected:
  void initDialog() override {}
  void addToScene() override;
  void beforeClose(const Callback<>& goOn) override;
  bool agreesToClose() override { return !_purchasing; }
  void onLeaving() override;
  void onClickClose(Event& tap) override;
  void cleanup() override;
  virtual void setCount(bool animate = true) = 0;
  void startPowerup();
  std::shared_ptr<StoreInHoleBase> store() const;  // none once its hole is over

  const PremiumItems::Item _item;
  const bool _tutorial;
  bool _purchasing = false;
  bool _isOutdated = false;  // the tableau that it was opened for is gone

 private:
  void onCountUpdate(PlayerItemsEvent& event);

  std::weak_ptr<StoreInHoleBase> _store;
  std::shared_ptr<VortTarget> _clickMask;
  Gate::Hold _noDraws, _noStoreTaps;
};
