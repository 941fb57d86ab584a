#pragma once

#include <set>
#include <string>

struct PurchaseRecord;

// What the server has credited, and so will not credit again. The shop may go on naming it as owned until it
// hears that it was consumed: as long as that is not sure, the receipt is kept on the device, too.
class CreditedReceipts {
 public:
  bool contains(const PurchaseRecord& record) const;
  bool add(const PurchaseRecord& record);  // false: it was known
  static void forgetConsumed(const std::string& productId);

 private:
  std::set<std::string> _ofThisRun;
};
