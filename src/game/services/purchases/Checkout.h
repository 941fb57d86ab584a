#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "game/core/player/OfPlayer.h"
#include "game/services/purchases/Payments.h"
#include "platform/core/Callback.h"

class InAppProduct;
class ProductTable;
class PurchaseStatus;
class Timer;

// The way of a purchase: paid at the shop, handed to the game server, credited, consumed. The shop's notices
// come at any time, also late or twice. Every payment is handed over for the player who made it, and only
// those of its own product move the purchase in flight.
class Checkout : public Object {
 public:
  struct Order {
    std::string sku, interstitial;
    bool usesSign = true;
    Callback<bool> onComplete;
  };

  explicit Checkout(std::shared_ptr<const ProductTable> products) : _products(std::move(products)) {}

  static bool askShop(const std::function<void()>& call);  // false: it threw
  void listenToShop();

  void buy(Order order);
  bool isPurchasing() const { return _purchase.has_value(); }
  void showSign();
  void recoverOwned();  // after a sign-in, and when the line answers again

 private:
  struct InFlight {
    enum class Awaits { Nothing, Network, OldAnswers, ShopStart, Payment, OwnedList, Consumption, Server };
    Order order;
    std::shared_ptr<PurchaseStatus> status;
    std::string productId;  // the shop's; empty until the purchase has one
    Awaits awaits = Awaits::Network;
    bool isPaid = false;  // just now, and not with an older payment
  };
  using Awaits = InFlight::Awaits;

  void onNetChecked(bool isOnline);
  void startPurchase();
  void startPayment();
  bool requestPayment();
  void end(bool success);  // after a word on it
  void onEnded(bool success);
  void await(Awaits what);
  bool awaits(Awaits what) const { return _purchase && _purchase->awaits == what; }
  bool isBuying(const std::string& productId) const;
  bool isBuyingGoodsOf(const PurchaseRecord& payment) const;

  void onReady();
  void onNotSupported();
  void onPurchaseSucceeded(PurchaseEvent& event);
  void onPurchaseFailed(PurchaseEvent& event);
  void onOwnedLoaded(PurchaseEvent& event);
  void onOwnedFailed(PurchaseEvent& event);
  void onConsumed(PurchaseEvent& event);
  void onConsumeFailed(PurchaseEvent& event);

  void consume(const std::string& productId);
  void handOver(const PurchaseRecord& payment);
  void handOverUnanswered();
  void handOverLater();
  void handOverAgain();
  void onCredited(const PurchaseRecord& payment, bool bringsGoods);
  static void endOffers(const InAppProduct& product);
  void onNotCredited(const PurchaseRecord& payment, Payments::State state);
  void goOnAfterOldAnswers();

  const std::shared_ptr<const ProductTable> _products;
  bool _hasShop = false;
  std::optional<InFlight> _purchase;
  bool _recoversAfterPurchase = false;
  OfPlayer<std::set<std::string>> _unserved;  // products of this run's purchases that ended without them
  Payments _payments;

  static constexpr double FirstPauseMs = 1000;
  double _pauseMs = FirstPauseMs;
  std::shared_ptr<Timer> _nextHandOver;
};
