#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/services/purchases/InAppProduct.h"
#include "messages/Messages.h"

struct StoreProduct;

// The products that the game server lists, under the game's names and under the shop's. Of two with one name
// the later counts. Whatever is not found is the invalid product.
class ProductTable {
 public:
  ProductTable();

  void fill(const messages::StoreProducts& products);  // in place of all before
  void setDetails(const std::vector<StoreProduct>& details);

  const InAppProduct& invalid() const { return _invalid; }
  const InAppProduct& bySku(const std::string& sku) const { return find(_bySku, sku); }
  const InAppProduct& byVendorId(const std::string& id) const { return find(_byVendorId, id); }
  std::vector<std::string> vendorIds() const;

 private:
  using Index = std::map<std::string, std::size_t>;

  template <class Record>
  InAppProduct& add(const Record& record);
  const InAppProduct& find(const Index& index, const std::string& name) const;

  std::vector<InAppProduct> _products;
  Index _bySku, _byVendorId;
  InAppProduct _invalid;
};
