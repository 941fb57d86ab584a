#pragma once

#include <string>
#include <vector>

#include "platform/services/DispatchLater.h"

struct StoreProduct {
  std::string id, price, title, description;
};

// Bought and not consumed. `receipt` is the purchase's JSON text byte for byte.
struct PurchaseRecord {
  std::string productId, receipt, signature;
};

// Notices: "ready", "notSupported"; "detailsLoaded" {products}, "purchaseSucceeded" and "ownedLoaded"
// {records}, "consumed" {productId}; "detailsFailed", "purchaseFailed", "ownedFailed", "consumeFailed" {code,
// text, productId}. They may come at any time, also without a call.
class PurchaseEvent : public Event {
 public:
  static constexpr int AlreadyOwned = 7, AlreadyOwnedToo = -1002, Cancelled = -1005;
  using Event::Event;
  int code = 0;
  std::string text;
  std::string productId;
  std::vector<StoreProduct> products;
  std::vector<PurchaseRecord> records;
};

// Real-money products of the device's store. The base class stands for a device without a store: every call
// is answered by its failure.
class Purchases : public EventDispatcher {
 public:
  virtual bool supported() const { return false; }
  virtual bool running() const { return false; }
  virtual void start() { answer("notSupported"); }
  virtual void requestDetails(const std::vector<std::string>& /*productIds*/) { answer("detailsFailed"); }
  virtual void purchase(const std::string& productId) { answer("purchaseFailed", productId); }
  virtual void requestOwned() { answer("ownedFailed"); }
  virtual void consume(const std::string& productId) { answer("consumeFailed", productId); }

 private:
  void answer(std::string notice, std::string productId = {}) {
    PurchaseEvent event(std::move(notice));
    event.text = "not supported";
    event.productId = std::move(productId);
    dispatchLater(self(this), std::move(event));
  }
};
