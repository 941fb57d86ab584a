#pragma once

#include <array>
#include <memory>
#include <optional>

#include "framework/easing/Motion.h"
#include "game/hole/store/OfferBoard.h"
#include "game/hole/store/TierOffers.h"

class StatusPlank;

// Three offers of one power-up for money. A bought pack is dealt into the store; a failure raises a plank and
// leaves the offers open. The art is item_dialog_segmented.
class StoreInHoleBottomDialogFullscreenTiered : public OfferBoard {
 public:
  // The item must have a picture. Settings without three offers get the single offer.
  static std::shared_ptr<DialogBase> show(const PremiumItems::Item& item, const Callback<>& onClose = nullptr,
                                          const Callback<>& onShow = nullptr);
  using OfferBoard::show;
  static bool isShowing() { return isActive<StoreInHoleBottomDialogFullscreenTiered>(); }

  StoreInHoleBottomDialogFullscreenTiered(const PremiumItems::Item& item, const Callback<>& onClose);

 private:
  bool build() override;
  void beforeClose(const Callback<>& goOn) override;  // the plank sinks first
  void onLeaving() override;
  void setUpOffer(Clip& art, std::size_t place);
  Listener handlerOf(std::size_t place);
  void updatePrices() override;
  bool sells(const std::string& sku) const override;

  void choose(std::size_t place);
  void buyItem(std::size_t place);
  void onPurchaseComplete(bool success);
  void openOfferWall();
  void showSpinner();
  void hideSpinner();

  const PremiumItems::Item _item;
  TierOffers _offers;
  std::array<std::shared_ptr<Button>, TierOffers::Count> _buyButtons;  // none at a special offer
  std::optional<std::size_t> _purchasePlace;
  std::shared_ptr<VortElement> _spinner;
  Motion _spin, _spinnerFade;
  std::shared_ptr<StatusPlank> _failurePlank;
};
