#include "platform/standin/StandInShop.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int ShopUnreachable = 2, ShopBusy = 6;  // codes of failures

PurchaseEvent shopFailure(const char* notice, const std::string& productId, int code, std::string text) {
  PurchaseEvent event(notice);
  event.productId = productId;
  event.code = code;
  event.text = std::move(text);
  return event;
}

PurchaseEvent shopSuccess(const char* notice, const std::string& productId, const ValueMap& answer) {
  PurchaseEvent event(notice);
  event.productId = productId;
  for (const Value& entry : answer["products"].list()) {
    const ValueMap& product = entry.map();
    event.products.push_back({product["id"].text(), product["price"].text(), product["title"].text(),
                              product["description"].text()});
  }
  for (const Value& entry : answer["records"].list()) {
    const ValueMap& record = entry.map();
    event.records.push_back({record["id"].text(), record["receipt"].text(), record["signature"].text()});
  }
  return event;
}

}  // namespace

void StandInShop::start() {
  _isRunning = true;
  dispatchLater(self(this), PurchaseEvent("ready"));
}

void StandInShop::ask(const std::string& operation, const std::string& productId, const char* done,
                      const char* failed, const Notify& notify) {
  ValueMap question;
  question["id"] = productId;
  _server.ask("shop/" + operation, question, [=](const ValueMap* answer) {
    if (!answer) return notify(shopFailure(failed, productId, ShopUnreachable, "The shop can't be reached."));
    const int code = (*answer)["code"].integer();
    notify(code ? shopFailure(failed, productId, code, (*answer)["text"].text())
                : shopSuccess(done, productId, *answer));
  });
}

void StandInShop::tell(const PurchaseEvent& notice) {
  PurchaseEvent event = notice;
  dispatchEvent(event);
}

void StandInShop::requestDetails(const std::vector<std::string>& productIds) {
  ask("details", "", "detailsLoaded", "detailsFailed", [shop = self(this), productIds](PurchaseEvent notice) {
    for (const StoreProduct& product : notice.products) shop->_details[product.id] = product;
    std::erase_if(notice.products, [&](const StoreProduct& product) {
      return std::find(productIds.begin(), productIds.end(), product.id) == productIds.end();
    });
    shop->tell(notice);
  });
}

void StandInShop::requestOwned() {
  ask("owned", "", "ownedLoaded", "ownedFailed", bind(&StandInShop::tell));
}

void StandInShop::consume(const std::string& productId) {
  ask("consume", productId, "consumed", "consumeFailed", bind(&StandInShop::tell));
}

void StandInShop::purchase(const std::string& productId) {
  if (_scene) return dispatchLater(self(this), shopFailure("purchaseFailed", productId, ShopBusy, "Busy."));
  const auto outcome = std::exchange(next, std::nullopt);
  if (!outcome) return openScene(productId);
  settle(productId, *outcome, [shop = self(this), outcome](const PurchaseEvent& notice) {
    const bool isStillToPay = outcome->pays && notice.code == PurchaseEvent::AlreadyOwned;
    if (isStillToPay) shop->next = outcome;
    for (int count = 1; count <= outcome->notices; ++count) {
      Timer::once(count * outcome->delayMs, [shop, notice] { shop->tell(notice); });
    }
  });
}

void StandInShop::settle(const std::string& productId, const Outcome& outcome, const Notify& notify) {
  if (outcome.pays) return ask("pay", productId, "purchaseSucceeded", "purchaseFailed", notify);
  notify(shopFailure("purchaseFailed", productId, outcome.failure, "Not paid."));
}

void StandInShop::openScene(const std::string& productId) {
  const auto known = _details.find(productId);
  const std::string goods =
      known == _details.end() ? productId : known->second.title + " for " + known->second.price;
  _undecided = productId;
  _scene = ServiceScene::open({.title = "Shop",
                               .lines = {goods, "No money is taken: the goods are yours for free."},
                               .buttons = {{"buy", "Buy"}, {ServiceScene::Cancel, "Cancel"}}},
                              bind(&StandInShop::onButton));
}

void StandInShop::onButton(const std::string& button) {
  if (const auto productId = std::exchange(_undecided, std::nullopt)) {
    settle(*productId, {.pays = button != ServiceScene::Cancel, .failure = PurchaseEvent::Cancelled},
           bind(&StandInShop::closeScene));
  }
}

void StandInShop::closeScene(const PurchaseEvent& notice) {
  std::exchange(_scene, nullptr)->close([shop = self(this), notice] { shop->tell(notice); });
}
