#pragma once

#include <memory>
#include <string>

#include "game/hole/store/BundleContents.h"
#include "game/hole/store/OfferBoard.h"

class DisplayContainer;

// The offer of the bundle that the server has chosen for the player: several power-ups, and perhaps lives, in
// one purchase. The art is link_bundleUpsellDialog.
class BundleDialog : public OfferBoard {
 public:
  using Ptr = std::shared_ptr<BundleDialog>;

  // Where it is opened from.
  static constexpr const char* LOCATION_MAP = "map";
  static constexpr const char* LOCATION_NOTIFICATION_STRIP = "note_strip";
  static constexpr const char* LOCATION_STORE = "store";

  // Offers the player's bundle if it is a new one; else none.
  static Ptr introduce(const Callback<>& onClose = nullptr,
                       const Callback<bool>& onPurchaseComplete = nullptr,
                       const Callback<>& onShow = nullptr);
  // Without a SKU none, and onClose is called at once.
  static Ptr show(const std::string& sku, const std::string& triggerLocation,
                  const Callback<>& onClose = nullptr, const Callback<bool>& onPurchaseComplete = nullptr,
                  const Callback<>& onShow = nullptr);
  using OfferBoard::show;
  static bool isShowing() { return isActive<BundleDialog>(); }

  BundleDialog(std::string sku, std::string triggerLocation, const Callback<>& onClose,
               const Callback<bool>& onPurchaseComplete);

 private:
  bool build() override;
  void fillList(DisplayContainer& art) const;
  void fillCardStacks(DisplayContainer& art) const;
  std::string ownText(const char* keyEnding) const;  // of this bundle; may be empty
  void updatePrices() override;
  void onLeaving() override;

  void buyItem();
  void letStripFollowLives(bool follows) const;  // else it waits for those that fly there
  void onPurchaseComplete(bool success);
  void reportPurchase(bool success) const;
  void dispensePowerups();

  std::string _triggerLocation;
  Callback<bool> _onPurchaseComplete;
  BundleContents _contents;
  std::shared_ptr<Button> _buyButton;
};
