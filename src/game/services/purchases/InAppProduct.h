#pragma once

#include <string>
#include <vector>

// Something that costs real money: listed by the game server, priced and sold by the device's shop.
class InAppProduct {
 public:
  InAppProduct();

  std::string SKU;       // the game's name for it
  std::string VendorID;  // the shop's
  std::string price;     // as the server lists it: "4.99"
  int quantity = 1;
  std::vector<int> itemIDs;     // 0 stands for lives
  std::vector<int> quantities;  // of the items at the same places
  static constexpr int MostUnits = 1000000;
  int unitsAt(std::size_t place) const;  // of the item there, in all

  // From the shop.
  std::string title, description;
  std::string localizedPrice;  // to be shown; "Not Available" until there is one
  void setLocalizedPrice(std::string text);
  bool isPriceAvailable() const;

  int priceInCents() const;  // exact, cut off after two decimals; 0 when `price` is no number
};
