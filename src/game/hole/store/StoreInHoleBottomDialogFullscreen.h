#pragma once

#include <memory>

#include "framework/Gate.h"
#include "framework/easing/Motion.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/store/ItemDialogBase.h"

// The offer of one power-up for money. The purchase plays in the board's window, where three pages lie above
// each other: the description, the wait, the outcome. What is bought flies to its slot, ready to be used.
class StoreInHoleBottomDialogFullscreen : public ItemDialogBase {
 public:
  // The item must have a picture. onClose: once the dialog has left.
  static std::shared_ptr<StoreInHoleBottomDialogFullscreen> show(const PremiumItems::Item& item,
                                                                 const Callback<>& onClose = nullptr,
                                                                 const Callback<>& onShow = nullptr);
  static bool isShowing();  // not while it waits for its price

  StoreInHoleBottomDialogFullscreen(const PremiumItems::Item& item, const Callback<>& onClose);
  void setUp() override;
  using ItemDialogBase::show;

 private:
  enum class Page { Description, Loading, Status, BelowStatus };

  void build();
  void stopWaiting();
  void buildPages(const std::shared_ptr<VortImage>& spinner);
  void updatePrices();
  void beforeShow(const Callback<>& goOn) override;
  void beforeClose(const Callback<>& goOn) override;
  void onLeaving() override;
  void cleanup() override;

  void onPurchasePressed();
  void onPurchaseComplete(bool success);
  void onCredited(TextEvent& credit);
  void onBundleClick();
  void flyToSlot(const Callback<>& onLanded);

  void turnTo(Page page);
  void leaveFailure();
  void returnToIdle();
  double pageHeight() const;

  const PremiumItems::Item _item;
  std::shared_ptr<VortImage> _picture, _spinner, _bundleLink;
  std::shared_ptr<VortTextRendered> _statusText;
  Motion _pageTurn, _spin;
  Callback<> _onBuilt;
  bool _isWaitingForPrice = true;
  Gate::Hold _priceSpinner;
  bool _isPurchasing = false, _isBought = false;
};
