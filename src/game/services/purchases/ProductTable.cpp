/*
 * Holds the products in one list, with two indexes from the game's and the shop's names to places
 * in it. `fill` builds it anew from the server's lists, and `setDetails` later adds the shop's
 * texts and prices by the shop's id.
 */
#include "game/services/purchases/ProductTable.h"

#include "platform/services/Purchases.h"

ProductTable::ProductTable() {
  // Its price stays unavailable, as the constructor of a product leaves it.
  _invalid.title = "Invalid";
}

template <class Record>
InAppProduct& ProductTable::add(const Record& record) {
  // The size before the append is the new product's place, so both entries must be made first. Of
  // two records with one name, the later is found.
  if (!record.sku().empty()) _bySku[record.sku()] = _products.size();
  if (!record.google_id().empty()) _byVendorId[record.google_id()] = _products.size();
  InAppProduct& product = _products.emplace_back();
  product.SKU = record.sku();
  product.VendorID = record.google_id();
  product.price = record.fb_price();
  return product;
}

void ProductTable::fill(const messages::StoreProducts& products) {
  *this = ProductTable();
  for (const auto& record : products.coins_products()) add(record);
  for (const auto& record : products.other_products()) {
    InAppProduct& product = add(record);
    // Without a quantity in the record, the product keeps its 1.
    if (record.has_quantity()) product.quantity = record.quantity();
    product.itemIDs.assign(record.item_ids().begin(), record.item_ids().end());
    product.quantities.assign(record.quantities().begin(), record.quantities().end());
  }
  for (const auto& record : products.tees_products()) add(record);
  for (const auto& record : products.spin_products()) add(record);
}

void ProductTable::setDetails(const std::vector<StoreProduct>& details) {
  for (const StoreProduct& detail : details) {
    const auto place = _byVendorId.find(detail.id);
    // The shop may name ids that are not in the table; they are skipped.
    if (place == _byVendorId.end()) continue;
    InAppProduct& product = _products[place->second];
    product.setLocalizedPrice(detail.price);
    product.title = detail.title;
    product.description = detail.description;
  }
}

std::vector<std::string> ProductTable::vendorIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, place] : _byVendorId) ids.push_back(id);
  return ids;
}

const InAppProduct& ProductTable::find(const Index& index, const std::string& name) const {
  const auto place = index.find(name);
  // Empty names are never indexed, so they also lead to the invalid product.
  return place == index.end() ? _invalid : _products[place->second];
}
