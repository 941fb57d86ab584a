#include "game/services/purchases/Checkout.h"

#include <utility>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/ProductTable.h"
#include "game/services/purchases/PurchaseStatus.h"
#include "platform/core/Platform.h"
#include "platform/services/Application.h"
#include "platform/services/Purchases.h"

namespace {

Purchases& deviceShop() {
  return *Platform::the().purchases;
}

// A product that the table lacks goes without prices.
messages::GoogleProductPurchased purchaseMessage(const PurchaseRecord& record, const InAppProduct& product) {
  messages::GoogleProductPurchased message;
  message.set_data(record.receipt);
  message.set_signature(record.signature);
  message.set_sku(record.productId);
  if (product.priceInCents() > 0) message.set_price(product.priceInCents() / 100.0);
  if (!product.VendorID.empty()) message.set_localized_price(product.localizedPrice);
  message.set_app_version(Platform::the().application->device.applicationVersion);

  const ValueMap profile = ZIREvaInterface::getDeviceProfile();
  messages::DeviceInfo& device = *message.mutable_device_info();
  device.set_tavudid(profile["tavudid"].text());
  device.set_resolution(profile["resolution"].text());
  device.set_model(profile["model"].text());
  device.set_carrier(profile["carrier"].text());
  device.set_country(profile["country"].text());
  device.set_language(profile["language"].text());
  return message;
}

}  // namespace

bool Checkout::askShop(const std::function<void()>& call) {
  try {
    call();
    return true;
  } catch (...) {
    Console::errorInCatch("Error in the purchase service: ");
    return false;
  }
}

void Checkout::listenToShop() {
  _hasShop = true;
  Purchases& shop = deviceShop();
  shop.addEventListener("ready", bind(&Checkout::onReady));
  shop.addEventListener("notSupported", bind(&Checkout::onNotSupported));
  shop.addEventListener("purchaseSucceeded", bind(&Checkout::onPurchaseSucceeded));
  shop.addEventListener("purchaseFailed", bind(&Checkout::onPurchaseFailed));
  shop.addEventListener("ownedLoaded", bind(&Checkout::onOwnedLoaded));
  shop.addEventListener("ownedFailed", bind(&Checkout::onOwnedFailed));
  shop.addEventListener("consumed", bind(&Checkout::onConsumed));
  shop.addEventListener("consumeFailed", bind(&Checkout::onConsumeFailed));
}

// The purchase in flight.

void Checkout::buy(Order order) {
  Console::info("buyProduct " + order.sku);
  if (_purchase) {
    Console::warning("Already trying to buy something");
    return order.onComplete(false);
  }
  const Callback<bool> onEnd = bind(&Checkout::onEnded);
  const auto status = make<PurchaseStatus>(order.usesSign, onEnd.weak());
  _purchase = InFlight{std::move(order), status};
  Gateway::ensureNetAvailable(bind(&Checkout::onNetChecked));
}

void Checkout::showSign() {
  if (_purchase) _purchase->status->showSign();
}

void Checkout::onNetChecked(bool isOnline) {
  if (!isOnline) return _purchase->status->giveUp();
  _hasShop ? startPurchase() : Gateway::loadGameSettings(bind(&Checkout::startPurchase));
}

void Checkout::startPurchase() {
  const InAppProduct& product = _products->bySku(_purchase->order.sku);
  if (!_hasShop || product.VendorID.empty()) return _purchase->status->reportNoShop();
  _purchase->productId = product.VendorID;
  _purchase->status->limitWait();
  _purchase->awaits = Awaits::ShopStart;
  const bool isAsked = deviceShop().supported() &&
                       (deviceShop().running() ? requestPayment() : askShop([] { deviceShop().start(); }));
  if (!isAsked) fail();
  EventUtils::logPurchaseAttempt(product, _purchase->order.interstitial);
}

bool Checkout::requestPayment() {
  _purchase->awaits = Awaits::Payment;
  return deviceShop().running() && askShop([&] { deviceShop().purchase(_purchase->productId); });
}

void Checkout::fail() {
  _purchase->awaits = Awaits::Nothing;
  _purchase->status->report(false);
}

void Checkout::onEnded(bool success) {
  const Callback<bool> onComplete = std::exchange(_purchase, std::nullopt)->order.onComplete;
  try {
    onComplete(success);
  } catch (...) {
    Console::errorInCatch("error in InAppPurchase callback ");
  }
  if (std::exchange(_recoversAfterPurchase, false)) recoverOwned();
}

bool Checkout::isBuying(const std::string& productId) const {
  return _purchase && !productId.empty() && _purchase->productId == productId;
}

// The shop's notices.

void Checkout::onReady() {
  if (awaits(Awaits::ShopStart) && !requestPayment()) _purchase->status->giveUp();
}

void Checkout::onNotSupported() {
  Console::info("billing service not supported.");
  if (awaits(Awaits::ShopStart)) _purchase->status->giveUp();
}

// The shop consumes by product: a notice that comes again must not consume a newer purchase of the same.
void Checkout::onPurchaseSucceeded(PurchaseEvent& event) {
  for (const PurchaseRecord& record : event.records) {
    Console::info("Purchase succeeded: " + record.productId);
    if (!_credited.contains(record)) handOver(record);
  }
}

void Checkout::onPurchaseFailed(PurchaseEvent& event) {
  Console::info("Failure purchasing '" + event.productId + "', reason:" + event.text);
  const bool isOwn = awaits(Awaits::Payment) && (event.productId.empty() || isBuying(event.productId));
  if (event.code == PurchaseEvent::AlreadyOwned || event.code == PurchaseEvent::AlreadyOwnedToo) {
    if (isOwn) _purchase->awaits = Awaits::OwnedList;
    if (!askShop([] { deviceShop().requestOwned(); }) && isOwn) fail();
  } else if (event.code == PurchaseEvent::Cancelled) {
    if (isOwn) _purchase->status->giveUp();
  } else if (isOwn) {
    fail();
  }
}

// What was paid and never consumed.

// A hand-over signs in by itself. Asking again after that sign-in would go round for ever while the server
// refuses.
void Checkout::recoverOwned() {
  const bool isOwnSignIn = !_onTheirWay.empty() && !(_purchase && Gateway::hasServerSession());
  if (!_hasShop || isOwnSignIn) return;
  _recoversAfterPurchase = isPurchasing();
  if (!_purchase) askShop([] { deviceShop().requestOwned(); });
}

// What was credited is still owned when the shop has not heard that it was consumed. It brings nothing more,
// so the payment under way has yet to be made.
void Checkout::onOwnedLoaded(PurchaseEvent& event) {
  for (const PurchaseRecord& record : event.records) {
    Console::info("Owned purchase: " + record.productId);
    if (!_credited.contains(record)) {
      handOver(record);
      continue;
    }
    if (awaits(Awaits::OwnedList) && isBuying(record.productId)) _purchase->awaits = Awaits::Consumption;
    consume(record.productId);
  }
  if (awaits(Awaits::OwnedList)) fail();
}

void Checkout::consume(const std::string& productId) {
  const bool isAsked = askShop([&] { deviceShop().consume(productId); });
  if (!isAsked && awaits(Awaits::Consumption) && isBuying(productId)) fail();
}

void Checkout::onConsumed(PurchaseEvent& event) {
  Console::info("Purchase consumed");
  CreditedReceipts::forgetConsumed(event.productId);
  if (awaits(Awaits::Consumption) && isBuying(event.productId) && !requestPayment()) fail();
}

void Checkout::onConsumeFailed(PurchaseEvent& event) {
  Console::warning("Failure consuming a purchase: " + event.text);
  if (awaits(Awaits::Consumption) && isBuying(event.productId)) fail();
}

void Checkout::onOwnedFailed(PurchaseEvent& event) {
  Console::warning("Failure loading owned purchases: " + std::to_string(event.code) + "/" + event.text);
  if (awaits(Awaits::OwnedList)) fail();
}

// The game server.

void Checkout::handOver(const PurchaseRecord& record) {
  if (isBuying(record.productId)) {
    _purchase->awaits = Awaits::Server;
    _purchase->status->waitForServer();
  }
  if (!_onTheirWay.insert(record.receipt).second) return;
  const auto onAnswer = [checkout = self(this), record](const Gateway::Error*,
                                                        const messages::GetPlayerInfoReply* reply) {
    if (reply) PlayerItems::updateFromPlayerInfo(reply->player_info());
    checkout->onServerAnswer(record, reply != nullptr);
  };
  Gateway::ensureSignedInAndSendMessage(purchaseMessage(record, _products->byVendorId(record.productId)),
                                        Gateway::expecting<messages::GetPlayerInfoReply>(onAnswer));
}

void Checkout::onServerAnswer(const PurchaseRecord& record, bool isCredited) {
  _onTheirWay.erase(record.receipt);
  const bool isOwn = isBuying(record.productId);
  if (isCredited) {
    const bool isNew = _credited.add(record);
    consume(record.productId);
    if (isNew) {
      EventUtils::logPurchaseComplete(_products->byVendorId(record.productId),
                                      isOwn ? _purchase->order.interstitial : "");
    }
  }
  // An older record of the product that fails says nothing about the payment under way.
  if (isOwn && (isCredited || awaits(Awaits::Server))) _purchase->status->report(isCredited);
}
