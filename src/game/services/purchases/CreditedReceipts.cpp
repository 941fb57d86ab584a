/*
 * Knows a credited payment by its receipt, from a set for this run and from one stored receipt per
 * product, which survives a restart.
 */
#include "game/services/purchases/CreditedReceipts.h"

#include <utility>

#include "game/core/settings/LocalStorage.h"
#include "platform/services/Purchases.h"

namespace {

// By product: the shop sells one only once until it is consumed.
ValueMap& unconsumedReceipts() {
  return LocalStorage::GameData()["CreditedPurchases"].makeMap();
}

}  // namespace

bool CreditedReceipts::contains(const PurchaseRecord& record) const {
  return _ofThisRun.contains(record.receipt) ||
         std::as_const(unconsumedReceipts())[record.productId].text() == record.receipt;
}

bool CreditedReceipts::add(const PurchaseRecord& record) {
  // Asked before the writes below, which make any receipt a known one.
  const bool isNew = !contains(record);
  _ofThisRun.insert(record.receipt);
  unconsumedReceipts()[record.productId] = record.receipt;
  LocalStorage::update();
  return isNew;
}

// Clears only the stored receipt; an object that added it still knows it for this run.
void CreditedReceipts::forgetConsumed(const std::string& productId) {
  if (!unconsumedReceipts().contains(productId)) return;
  unconsumedReceipts().erase(productId);
  LocalStorage::update();
}
