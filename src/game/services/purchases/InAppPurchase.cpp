/*
 * Joins the product table, the checkout and the callers who wait for a price in one client, behind
 * static functions. `init` fills the table and starts the shop; its "ready" notice makes the
 * client ask for details, and their arrival updates the table, tells the application object and
 * answers the waiting look-ups. Purchases go straight to the checkout, which shares the same
 * table. Until the shop has started, requests for details do nothing.
 */
#include "game/services/purchases/InAppPurchase.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/server/Gateway.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/purchases/Checkout.h"
#include "game/services/purchases/ProductTable.h"
#include "platform/core/Platform.h"
#include "platform/services/Purchases.h"

namespace {

// The products, and who waits for their prices.
class ShopClient : public Object {
 public:
  void start();
  void loadDetails();
  void lookUp(const std::string& sku, const InAppPurchase::ProductHandler& onComplete);
  void forgetLookUp(const InAppPurchase::ProductHandler& onComplete);

  bool isStarted = false;
  const std::shared_ptr<ProductTable> products = std::make_shared<ProductTable>();
  const std::shared_ptr<Checkout> checkout = make<Checkout>(products);

 private:
  void onDetails(PurchaseEvent& event);
  void answerLookUps();

  std::vector<std::pair<InAppPurchase::ProductHandler, std::string>> _lookUps;  // with their SKUs
};

// Made at the first use and kept from then on, so each static function works on the same table and
// checkout.
const std::shared_ptr<ShopClient>& shopClient() {
  static const auto client = make<ShopClient>();
  return client;
}

void ShopClient::start() {
  Purchases& shop = *Platform::the().purchases;
  // The listeners are in place before `shop.start()`, so that no notice of the start is missed.
  shop.addEventListener("ready", bind(&ShopClient::loadDetails));
  shop.addEventListener("detailsLoaded", bind(&ShopClient::onDetails));
  shop.addEventListener("detailsFailed", [](Event& event) {
    const auto& failure = static_cast<PurchaseEvent&>(event);
    Console::error("Error loading details: " + std::to_string(failure.code) + "/" + failure.text);
  });
  checkout->listenToShop();
  // Stays false when the shop throws; a later `init` may then fill the table and try again.
  isStarted = Checkout::askShop([&] { shop.start(); });
  if (isStarted) Console::info("In-app purchases initialized");
}

void ShopClient::loadDetails() {
  if (isStarted) Checkout::askShop([&] { Platform::the().purchases->requestDetails(products->vendorIds()); });
}

void ShopClient::onDetails(PurchaseEvent& event) {
  // The prices are stored first: listeners to the event and the look-ups read them from the table.
  products->setDetails(event.products);
  Event loaded(InAppPurchase::ProductsLoaded);
  KestrinTarvo::dispatch(loaded);
  answerLookUps();
}

void ShopClient::lookUp(const std::string& sku, const InAppPurchase::ProductHandler& onComplete) {
  constexpr double PatienceSeconds = 10;
  if (products->bySku(sku).isPriceAvailable()) return onComplete(products->bySku(sku));
  // A callback waits for one product at a time: asking again with the same one replaces its
  // earlier look-up.
  forgetLookUp(onComplete);
  _lookUps.emplace_back(onComplete.weak(), sku);
  const auto onNetChecked = [client = self(this)](bool isOnline) {
    // Without a network, everyone who waits is answered, not just this caller, with the product as
    // it stands.
    if (!isOnline) return client->answerLookUps();
    // Set before the request, so that an answer, however quick, finds the timer and cancels it.
    TimeMan::callAfter(client->bind(&ShopClient::answerLookUps), PatienceSeconds);
    // A shop that has not started cannot be asked for prices, so the game settings are loaded
    // instead.
    client->isStarted ? client->loadDetails() : Gateway::loadGameSettings();
  };
  Gateway::ensureNetAvailable(onNetChecked, false);
}

void ShopClient::forgetLookUp(const InAppPurchase::ProductHandler& onComplete) {
  std::erase_if(_lookUps, [&](const auto& lookUp) { return lookUp.first == onComplete; });
}

void ShopClient::answerLookUps() {
  TimeMan::cancelCall(bind(&ShopClient::answerLookUps));
  // The list is emptied before the first call, so a callback may start a new look-up without
  // disturbing this loop. Products that still have no price are handed out, too.
  for (const auto& [onComplete, sku] : std::exchange(_lookUps, {})) onComplete(products->bySku(sku));
}

}  // namespace

void InAppPurchase::init(const messages::StoreProducts& products) {
  ShopClient& client = *shopClient();
  Console::info(std::string("InAppPurchase init ") + (client.isStarted ? "true" : "false"));
  // Once the shop runs, a later list is ignored and the table keeps its products and the prices
  // already set.
  if (client.isStarted) return;
  // Filled before the shop is checked, so products can be looked up even on a device that supports
  // no purchases.
  client.products->fill(products);
  if (!Platform::the().purchases->supported()) return Console::error("In-app purchases are not supported");
  client.start();
}

bool InAppPurchase::isAvailable() {
  return shopClient()->isStarted && !isPurchasing();
}

bool InAppPurchase::isPurchasing() {
  return shopClient()->checkout->isPurchasing();
}

const InAppProduct& InAppPurchase::InvalidProduct() {
  return shopClient()->products->invalid();
}

const InAppProduct& InAppPurchase::getProductBySKU(const std::string& sku) {
  return shopClient()->products->bySku(sku);
}

const InAppProduct& InAppPurchase::getProductByVendorID(const std::string& id) {
  return shopClient()->products->byVendorId(id);
}

void InAppPurchase::getProductBySkuWithCallback(const std::string& sku, const ProductHandler& onComplete) {
  shopClient()->lookUp(sku, onComplete);
}

void InAppPurchase::cancelGetProductBySkuWithCallback(const ProductHandler& onComplete) {
  shopClient()->forgetLookUp(onComplete);
}

void InAppPurchase::loadStoreData() {
  shopClient()->loadDetails();
}

void InAppPurchase::buyProduct(const std::string& sku, const Callback<bool>& onComplete,
                               const std::string& interstitial, bool useDarezoSign) {
  shopClient()->checkout->buy({sku, interstitial, useDarezoSign, onComplete.weak()});
}

void InAppPurchase::showSign() {
  shopClient()->checkout->showSign();
}

void InAppPurchase::clearUnverifiedPurchases() {
  shopClient()->checkout->recoverOwned();
}
