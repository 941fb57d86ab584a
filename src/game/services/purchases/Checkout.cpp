/*
 * Carries a purchase from the order through the device's shop to the game server, and hands in
 * payments that were left over. One purchase is in flight at a time, and its awaits value tells
 * which notice may move it on: network check, old answers, shop start, payment, server, and for a
 * product still owned the owned list and its consumption. Payments keep states of their own, so
 * one can be handed over, credited and consumed with no purchase in flight. The purchase status
 * reports back through onEnded(), where the purchase is cleared.
 */
#include "game/services/purchases/Checkout.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/ServerLine.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "game/services/purchases/DarezoSign.h"
#include "game/services/purchases/InAppPurchase.h"
#include "game/services/purchases/ProductTable.h"
#include "game/services/purchases/PurchaseStatus.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/services/Application.h"
#include "platform/services/Purchases.h"

namespace {

using State = Payments::State;

Purchases& deviceShop() {
  return *Platform::the().purchases;
}

// A product that the table lacks goes without prices.
messages::GoogleProductPurchased purchaseMessage(const PurchaseRecord& payment, const InAppProduct& product) {
  messages::GoogleProductPurchased message;
  message.set_data(payment.receipt);
  message.set_signature(payment.signature);
  message.set_sku(payment.productId);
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

// What the player has of all that the product can bring.
std::vector<int> goodsOf(const InAppProduct& product) {
  // A product without an item list can bring any of these; in a list the item 0 stands for lives.
  if (product.itemIDs.empty()) {
    return {PlayerItems::getBucks(),           PlayerItems::getTees(),
            PlayerItems::getSpinCount(),       PlayerItems::getLives(),
            PlayerItems::getNumLivesCanEarn(), PlayerItems::getLastCourseUnlocked()};
  }
  std::vector<int> counts;
  for (const int item : product.itemIDs) {
    counts.push_back(item == 0 ? PlayerItems::getLives() : PlayerItems::getInventoryItemCount(item));
  }
  return counts;
}

// Whether the player has got something by it.
bool takeOver(const messages::PlayerInfo& player, const InAppProduct& product) {
  const std::vector<int> before = goodsOf(product);
  std::map<int, int> bought;
  for (std::size_t i = 0; i < product.itemIDs.size(); ++i) bought[product.itemIDs[i]] += product.unitsAt(i);
  if (product.itemIDs.empty() || bought.contains(0)) PlayerItems::setLives(player.lives());
  PlayerItems::updateFromPlayerInfo(player, bought);
  const std::vector<int> after = goodsOf(product);
  // One count that rose is enough: from {5, 2} to {4, 3} is a gain, from {5, 2} to {4, 2} is none.
  return !std::equal(after.begin(), after.end(), before.begin(), std::less_equal<>());
}

}  // namespace

// True tells only that the call did not throw; the shop's answer comes through the notices that
// listenToShop() registers for.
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
  // Looked up before the order is moved away. It may still be empty here; startPurchase() reads it
  // again after the settings, and isBuying() matches nothing until then.
  const std::string productId = _products->bySku(order.sku).VendorID;
  _purchase = InFlight{std::move(order), status, productId};
  Gateway::ensureNetAvailable(bind(&Checkout::onNetChecked));
}

void Checkout::showSign() {
  if (_purchase) _purchase->status->showSign();
}

void Checkout::onNetChecked(bool isOnline) {
  if (!awaits(Awaits::Network)) return;  // his goods came first
  if (!isOnline) return _purchase->status->giveUp();
  _hasShop ? startPurchase() : Gateway::loadGameSettings(bind(&Checkout::startPurchase));
}

// What was paid before comes first: the player may have all he wants then.
void Checkout::startPurchase() {
  const InAppProduct& product = _products->bySku(_purchase->order.sku);
  if (!_hasShop || product.VendorID.empty()) return _purchase->status->reportNoShop();
  _purchase->productId = product.VendorID;
  // Set before the hand-overs, because their answers go on to the payment only from this state.
  await(Awaits::OldAnswers);
  handOverUnanswered();
  if (_payments.allIn(State::OnItsWay).empty()) startPayment();
  EventUtils::logPurchaseAttempt(product, _purchase->order.interstitial);
}

void Checkout::startPayment() {
  await(Awaits::ShopStart);
  // A shop that runs is asked for the payment at once; one that has yet to start is asked later,
  // from onReady().
  const bool isAsked = deviceShop().supported() &&
                       (deviceShop().running() ? requestPayment() : askShop([] { deviceShop().start(); }));
  if (!isAsked) end(false);
}

// False means that the shop was not running or the call threw, and the caller has to end the
// purchase.
bool Checkout::requestPayment() {
  await(Awaits::Payment);
  _payments.noteOrder(_purchase->productId);
  return deviceShop().running() && askShop([&] { deviceShop().purchase(_purchase->productId); });
}

void Checkout::end(bool success) {
  // Notices that still arrive find nothing awaited and leave the result alone while the status
  // reports it.
  _purchase->awaits = Awaits::Nothing;
  _purchase->status->report(success);
}

void Checkout::await(Awaits what) {
  _purchase->awaits = what;
  what == Awaits::Server ? _purchase->status->waitForServer() : _purchase->status->limitWait();
}

void Checkout::onEnded(bool success) {
  // Emptied before the callback runs, so that it can order again at once; the copy keeps the order
  // alive until the end.
  const InFlight ended = *std::exchange(_purchase, std::nullopt);
  // A payment for it that is credited later then counts as late in onCredited().
  if (!success) _unserved->insert(ended.productId);
  try {
    ended.order.onComplete(success);
  } catch (...) {
    Console::errorInCatch("error in InAppPurchase callback ");
  }
  Event over(InAppPurchase::Ended);
  KestrinTarvo::dispatch(over);
  // The flag is cleared first, since recoverOwned() sets it again if the callback has begun
  // another purchase.
  if (std::exchange(_recoversAfterPurchase, false)) recoverOwned();
}

bool Checkout::isBuying(const std::string& productId) const {
  return _purchase && !productId.empty() && _purchase->productId == productId;
}

bool Checkout::isBuyingGoodsOf(const PurchaseRecord& payment) const {
  if (!_purchase) return false;
  // Another pack matches if its item list is equal, whatever the units; products without a list
  // match by their id alone.
  const auto& goods = _products->byVendorId(payment.productId).itemIDs;
  return isBuying(payment.productId) ||
         (!goods.empty() && goods == _products->byVendorId(_purchase->productId).itemIDs);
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
  for (const PurchaseRecord& payment : event.records) {
    Console::info("Purchase succeeded: " + payment.productId);
    const bool isOwn = isBuying(payment.productId);
    if (_payments.isDue(payment)) {
      if (isOwn) {
        // From here a credit ends the purchase well even if takeOver() finds no count raised.
        _purchase->isPaid = true;
        await(Awaits::Server);
      }
      handOver(payment);
    } else if (isOwn && awaits(Awaits::Payment) && _payments.stateOf(payment) == State::Paid) {
      end(false);  // who paid has left meanwhile
    }
  }
}

void Checkout::onPurchaseFailed(PurchaseEvent& event) {
  Console::info("Failure purchasing '" + event.productId + "', reason:" + event.text);
  // A failure that names no product is put down to the purchase that awaits payment.
  const bool isOwn = awaits(Awaits::Payment) && (event.productId.empty() || isBuying(event.productId));
  if (event.code == PurchaseEvent::AlreadyOwned || event.code == PurchaseEvent::AlreadyOwnedToo) {
    // The goods are owned already, so the list is fetched to find the payment: onOwnedLoaded()
    // hands it in or consumes it.
    if (isOwn) await(Awaits::OwnedList);
    if (!askShop([] { deviceShop().requestOwned(); }) && isOwn) end(false);
  } else if (event.code == PurchaseEvent::Cancelled) {
    if (isOwn) _purchase->status->giveUp();
  } else if (isOwn) {
    end(false);
  }
}

// What was paid and never consumed.

// A hand-over signs in by itself. Asking again after that sign-in would go round for ever while the server
// refuses.
void Checkout::recoverOwned() {
  const bool isOwnSignIn =
      !_payments.allIn(State::OnItsWay).empty() && !(_purchase && Gateway::hasServerSession());
  if (!_hasShop || isOwnSignIn) return;
  // During a purchase the request is put off, and onEnded() makes up for it.
  _recoversAfterPurchase = isPurchasing();
  if (!_purchase) askShop([] { deviceShop().requestOwned(); });
}

void Checkout::onOwnedLoaded(PurchaseEvent& event) {
  for (const PurchaseRecord& payment : event.records) {
    Console::info("Owned purchase: " + payment.productId);
    if (awaits(Awaits::OwnedList) && isBuying(payment.productId)) {
      _payments.noteOrderAnew(payment);
      // Already credited, it has just to be consumed before it is ordered again; otherwise the
      // server has to credit it first.
      await(_payments.stateOf(payment) == State::Credited ? Awaits::Consumption : Awaits::Server);
    }
    if (_payments.isDue(payment)) handOver(payment);
    if (_payments.stateOf(payment) == State::Credited) consume(payment.productId);
  }
  if (awaits(Awaits::OwnedList)) end(false);
}

void Checkout::consume(const std::string& productId) {
  const bool isAsked = askShop([&] { deviceShop().consume(productId); });
  if (!isAsked && awaits(Awaits::Consumption) && isBuying(productId)) end(false);
}

void Checkout::onConsumed(PurchaseEvent& event) {
  Console::info("Purchase consumed");
  // With the old one consumed, the same product can now be paid for anew.
  if (awaits(Awaits::Consumption) && isBuying(event.productId) && !requestPayment()) end(false);
}

void Checkout::onConsumeFailed(PurchaseEvent& event) {
  Console::warning("Failure consuming a purchase: " + event.text);
  if (awaits(Awaits::Consumption) && isBuying(event.productId)) end(false);
}

void Checkout::onOwnedFailed(PurchaseEvent& event) {
  Console::warning("Failure loading owned purchases: " + std::to_string(event.code) + "/" + event.text);
  if (awaits(Awaits::OwnedList)) end(false);
}

// The game server.

// Games that the server counts later would take again the lives that are paid for. But it goes without them
// once that has failed: one that can never be handed in must not hold it up.
void Checkout::handOver(const PurchaseRecord& payment) {
  // Read before the state is overwritten: the last argument of the send below is true for a first
  // attempt and false for a repeated one.
  const bool isRepeated = _payments.stateOf(payment) == State::Unanswered;
  _payments.setState(payment, State::OnItsWay);
  // The payment is captured as a copy, as the event or list it came from may be gone when the
  // answer arrives.
  const auto onAnswer = [checkout = self(this), payment](const Gateway::Error* error,
                                                         const messages::GetPlayerInfoReply* reply) {
    if (!reply) {
      // A refusal takes the payment out of those that the timer repeats; without an answer it goes
      // back among them.
      const bool isRefused = ServerLine::isRefusal(*error);
      return checkout->onNotCredited(payment, isRefused ? State::Refused : State::Unanswered);
    }
    const InAppProduct& product = checkout->_products->byVendorId(payment.productId);
    checkout->onCredited(payment, takeOver(reply->player_info(), product));
  };
  Gateway::ensureSignedInAndSendMessage(purchaseMessage(payment, _products->byVendorId(payment.productId)),
                                        Gateway::expecting<messages::GetPlayerInfoReply>(onAnswer),
                                        !isRepeated);
}

void Checkout::handOverUnanswered() {
  for (const PurchaseRecord& payment : _payments.allIn(State::Unanswered)) handOver(payment);
}

// It is paid: it goes again until the server has answered, ever more rarely. In a hole nobody is signed in
// for it, unless the player waits.
void Checkout::handOverLater() {
  if (_payments.allIn(State::Unanswered).empty() || (_nextHandOver && _nextHandOver->running())) return;
  _nextHandOver = Timer::once(_pauseMs, Callback<>(bind(&Checkout::handOverAgain)).weak());
}

void Checkout::handOverAgain() {
  constexpr double LongestPauseMs = 15000;
  // A pause of 4000 grows to 8000 and then stays at 15000; a credit sets it back to the first.
  _pauseMs = std::min(2 * _pauseMs, LongestPauseMs);
  // A new sign-in needs the network and either a buyer waiting for the server or no game under
  // way; a session that exists is used in any case.
  const bool maySignIn =
      KestrinTarvo::NetAvailable && (awaits(Awaits::Server) || !KestrinTarvo::isGameInProgress());
  if (maySignIn || Gateway::hasServerSession()) handOverUnanswered();
  handOverLater();
  const bool hasBuyerLeft =
      _payments.allIn(State::Unanswered).empty() && _payments.allIn(State::OnItsWay).empty();
  // With nothing unanswered or on its way, no answer can come that would end this wait.
  if (hasBuyerLeft && awaits(Awaits::Server)) end(false);
}

// An old payment that brings nothing was credited before, and its answer lost: the one under way is still to
// be made. But who has read that it failed, and orders again, wants just these goods, be it in another pack.
void Checkout::onCredited(const PurchaseRecord& payment, bool bringsGoods) {
  _pauseMs = FirstPauseMs;
  _payments.setState(payment, State::Credited);
  const InAppProduct& product = _products->byVendorId(payment.productId);
  // Late means that an order for this product failed before; erasing it makes that count for one
  // payment.
  const bool isLate = _unserved->erase(payment.productId) > 0;
  const bool isBeforePayment = awaits(Awaits::Network) || awaits(Awaits::OldAnswers);
  // Before payment a late credit may serve an order for the same goods; in each other case the
  // product itself has to match.
  const bool isWanted = isLate && isBeforePayment ? isBuyingGoodsOf(payment) : isBuying(payment.productId);
  const bool isOrdered = isWanted && (isBeforePayment || awaits(Awaits::Server));
  EventUtils::logPurchaseComplete(product, isOrdered ? _purchase->order.interstitial : "");
  if (isLate && !_purchase) DarezoSign::showBriefly(L["PURCHASE_COMPLETE"]);
  if (isOrdered && (bringsGoods || isLate || _purchase->isPaid)) {
    end(true);
  } else if (isOrdered && awaits(Awaits::Server)) {
    // An old payment without new goods keeps the product from being sold again until it is
    // consumed. The state is set before consume() below, as onConsumed() asks for the payment only
    // from there.
    await(Awaits::Consumption);
  }
  consume(payment.productId);
  endOffers(product);
  goOnAfterOldAnswers();
}

// A bundle is sold once, and so is much that a dialog may still offer.
void Checkout::endOffers(const InAppProduct& product) {
  if (product.SKU == PlayerItems::getBundleOfferSku()) PlayerItems::setBundleOffers(-1);
  TextEvent credited(InAppPurchase::Credited, product.SKU);
  KestrinTarvo::dispatch(credited);
}

// Who has paid waits while it may still come, if only for a while.
void Checkout::onNotCredited(const PurchaseRecord& payment, State state) {
  _payments.setState(payment, state);
  handOverLater();
  // A refusal, or a payment not meant for this player, ends the buyer's wait; an unanswered one
  // keeps it until a later attempt decides.
  const bool mayCome = state == State::Unanswered && Payments::isForPlayer(payment);
  if (!mayCome && awaits(Awaits::Server) && isBuying(payment.productId)) end(false);
  goOnAfterOldAnswers();
}

// Nobody pays while the server can't credit it, nor for goods that he has paid for already.
void Checkout::goOnAfterOldAnswers() {
  // Each answer comes by here, and the last of them decides: with two payments on their way the
  // first answer returns, the second goes on.
  if (!awaits(Awaits::OldAnswers) || !_payments.allIn(State::OnItsWay).empty()) return;
  const auto isWanted = [&](const PurchaseRecord& payment) { return isBuyingGoodsOf(payment); };
  const bool isPaid = std::ranges::any_of(_payments.allIn(State::Unanswered), isWanted);
  // Payment needs a session and no unanswered payment for the same goods; failing either, the
  // order ends before the shop is asked to charge.
  Gateway::hasServerSession() && !isPaid ? startPayment() : end(false);
}
