#pragma once

#include <string>

#include "game/core/locale/LocalizedStrings.h"
#include "game/services/purchases/InAppProduct.h"
#include "messages/Messages.h"
#include "platform/core/Callback.h"

// Purchases for money. No shop is connected yet: no product is known, and every purchase fails.
class InAppPurchase {
 public:
  using ProductHandler = Callback<const InAppProduct&>;

  InAppPurchase() = delete;

  static void init(const messages::StoreProducts& /*products*/) {}  // only the first call counts
  static void clearUnverifiedPurchases() {}  // hands the server what is paid for and not yet credited

  // What every look-up answers that finds nothing.
  static const InAppProduct& InvalidProduct() {
    static const InAppProduct product{L["NOT_AVAILABLE"]};
    return product;
  }
  static const InAppProduct& getProductBySKU(const std::string& /*sku*/) { return InvalidProduct(); }
  static void getProductBySkuWithCallback(const std::string& sku, const ProductHandler& onComplete) {
    onComplete(getProductBySKU(sku));
  }
  static void cancelGetProductBySkuWithCallback(const ProductHandler& /*onComplete*/) {}

  static void buyProduct(const std::string& /*sku*/, const Callback<bool>& onComplete) { onComplete(false); }
};
