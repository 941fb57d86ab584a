#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "game/services/purchases/CreditedReceipts.h"
#include "platform/core/Callback.h"

class ProductTable;
class PurchaseEvent;
class PurchaseStatus;
struct PurchaseRecord;

// The way of a purchase: paid at the shop, handed to the game server, credited, consumed. The shop's notices
// come at any time, also late or twice. Every record is handed over, and only those of its own product move
// the purchase in flight.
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
  void recoverOwned();  // after a sign-in

 private:
  struct InFlight {
    enum class Awaits { Nothing, ShopStart, Payment, OwnedList, Consumption, Server };
    Order order;
    std::shared_ptr<PurchaseStatus> status;
    std::string productId = {};  // the shop's; empty until the shop is asked
    Awaits awaits = Awaits::Nothing;
  };
  using Awaits = InFlight::Awaits;

  void onNetChecked(bool isOnline);
  void startPurchase();
  bool requestPayment();
  void fail();
  void onEnded(bool success);
  bool awaits(Awaits what) const { return _purchase && _purchase->awaits == what; }
  bool isBuying(const std::string& productId) const;

  void onReady();
  void onNotSupported();
  void onPurchaseSucceeded(PurchaseEvent& event);
  void onPurchaseFailed(PurchaseEvent& event);
  void onOwnedLoaded(PurchaseEvent& event);
  void onOwnedFailed(PurchaseEvent& event);
  void onConsumed(PurchaseEvent& event);
  void onConsumeFailed(PurchaseEvent& event);

  void handOver(const PurchaseRecord& record);
  void consume(const std::string& productId);
  void onServerAnswer(const PurchaseRecord& record, bool isCredited);

  const std::shared_ptr<const ProductTable> _products;
  bool _hasShop = false;
  std::optional<InFlight> _purchase;
  bool _recoversAfterPurchase = false;
  std::set<std::string> _onTheirWay;  // receipts
  CreditedReceipts _credited;
};
