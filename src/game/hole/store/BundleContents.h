#pragma once

#include <string>
#include <vector>

#include "game/hole/store/Offer.h"

class InAppProduct;

// What a bundle holds, each item once and in the order of its first mention, and what the player saves with
// it. Items that the catalogue lacks, and counts below 1, are left out.
class BundleContents {
 public:
  BundleContents() = default;
  explicit BundleContents(const InAppProduct& bundle);

  std::vector<Offer::Goods> goods;

  bool hasLives() const;
  std::vector<std::string> lines() const;  // "Lives x3"
  // Against the single prices, rounded down to fives. Below 0: the bundle is dearer.
  int savingsPercent() const;

 private:
  int _priceInCents = 0;
};
