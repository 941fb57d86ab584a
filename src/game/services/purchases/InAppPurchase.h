#pragma once

#include <string>

#include "game/services/purchases/InAppProduct.h"
#include "messages/Messages.h"
#include "platform/core/Callback.h"

// The game's one client of the device's shop. It knows the products and their prices, and buys one at a time.
//
//   InAppPurchase::buyProduct("lives-fill", [](bool isBought) { if (isBought) cheer(); });
//
// What is paid goes to the game server, which credits it, and only then is consumed at the shop. Payments.h
// has whom it is for, and when it is handed over again.
//
// The object of a bound callback is held weakly.
class InAppPurchase {
 public:
  using ProductHandler = Callback<const InAppProduct&>;

  // On the application object, whenever prices have arrived.
  static constexpr const char* ProductsLoaded = "ProductsLoaded";
  // There, too, whenever the server has credited a payment, at once or late: a TextEvent with the SKU.
  static constexpr const char* Credited = "PurchaseCredited";
  // There, when a purchase has ended, whoever made it: isAvailable may be true again.
  static constexpr const char* Ended = "PurchaseEnded";

  InAppPurchase() = delete;

  // The first products that arrive on a device with a shop are those of this run.
  static void init(const messages::StoreProducts& products);
  static bool isAvailable();  // there is a shop, and no purchase in flight
  static bool isPurchasing();

  // What every look-up answers that finds nothing.
  static const InAppProduct& InvalidProduct();
  static const InAppProduct& getProductBySKU(const std::string& sku);
  static const InAppProduct& getProductByVendorID(const std::string& id);
  // Answers once: when the product has its price, at once without a network, and after 10 s at the latest.
  static void getProductBySkuWithCallback(const std::string& sku, const ProductHandler& onComplete = nullptr);
  static void cancelGetProductBySkuWithCallback(const ProductHandler& onComplete);
  static void loadStoreData();  // asks the shop for all prices

  // The scene takes no input until onComplete is called, once; with true the player has his goods. While
  // another purchase is in flight that happens at once. interstitial: the placement that led to the purchase.
  static void buyProduct(const std::string& sku, const Callback<bool>& onComplete,
                         const std::string& interstitial = "", bool useDarezoSign = true);
  // For who has shown the purchase in flight himself, and closes before its end: from now on the sign does.
  static void showSign();
  // Hands over what was paid and not yet credited, quietly; after the purchase in flight.
  static void clearUnverifiedPurchases();
};
