/*
 * Turns a bundle product into a merged list of goods, and derives the texts and the saving from
 * that list. The constructor filters the items once, and the other methods rely on it: they look
 * items up without checking again.
 */
#include "game/hole/store/BundleContents.h"

#include <algorithm>
#include <cmath>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/services/purchases/InAppPurchase.h"

namespace {

bool areLives(const Offer::Goods& goods) {
  return goods.itemId == PremiumItems::ITEMID_LIFE;
}

double centsWhenBoughtSingly(const Offer::Goods& goods) {
  const std::string sku = areLives(goods) ? "lives-fill" : PremiumItems::getItem(goods.itemId)->sku();
  const InAppProduct& product = InAppPurchase::getProductBySKU(sku);
  // The lives product stands for a full set. If a set of 5 costs 100 cents, 3 lives in a bundle
  // count as 60.
  const int units = areLives(goods) ? GameSettings::MaxLivesGenerated : product.quantity;
  return units > 0 ? static_cast<double>(product.priceInCents()) * goods.count / units : 0;
}

}  // namespace

BundleContents::BundleContents(const InAppProduct& bundle) : _priceInCents(bundle.priceInCents()) {
  for (std::size_t i = 0; i < bundle.itemIDs.size(); ++i) {
    const int id = bundle.itemIDs[i];
    const int count = bundle.unitsAt(i);
    if (count < 1 || (id != PremiumItems::ITEMID_LIFE && !PremiumItems::getItem(id))) continue;
    const auto known = std::find_if(goods.begin(), goods.end(), [id](auto& it) { return it.itemId == id; });
    // A repeated id adds to its entry: 2 and later 3 of one item become 5, capped at
    // InAppProduct::MostUnits.
    Offer::Goods& entry = known == goods.end() ? goods.emplace_back(Offer::Goods{id, 0}) : *known;
    entry.count = std::min(entry.count + count, InAppProduct::MostUnits);
  }
  const auto isListed = [&](int id) {
    return std::any_of(goods.begin(), goods.end(), [id](auto& it) { return it.itemId == id; });
  };
  // An id that was dropped only for its count also brings the warning.
  if (goods.empty() || !std::all_of(bundle.itemIDs.begin(), bundle.itemIDs.end(), isListed)) {
    Console::warning("The bundle '" + bundle.SKU + "' has unknown items, or none");
  }
}

bool BundleContents::hasLives() const {
  return std::any_of(goods.begin(), goods.end(), &areLives);
}

std::vector<std::string> BundleContents::lines() const {
  std::vector<std::string> lines;
  for (const Offer::Goods& entry : goods) {
    const std::string name =
        areLives(entry) ? L[entry.count == 1 ? "LIFE" : "LIVES"] : PremiumItems::getName(entry.itemId);
    lines.push_back(
        LocalizedStrings::fill(L["LINE_ITEM"], {{"%item%", name}, {"%num%", std::to_string(entry.count)}}));
  }
  return lines;
}

int BundleContents::savingsPercent() const {
  constexpr int Step = 5;
  constexpr double RoundingError = 1e-9;  // of thirds of a cent: it must not cost a whole step
  constexpr double FewestSteps = -1000;
  double reference = 0;
  for (const Offer::Goods& entry : goods) reference += centsWhenBoughtSingly(entry);
  // Without single prices there is nothing to compare with, and the division below needs a
  // reference above 0.
  if (reference <= 0) return 0;
  // A reference of 1000 and a price of 730 give 5.4 steps, so 25 percent. A price of 1010 gives
  // -0.2, which floor takes to -1 step, so -5 percent.
  const double steps = std::floor((reference - _priceInCents) * (100 / Step) / reference + RoundingError);
  // The lower bound keeps the cast within the range of int when the reference is tiny.
  return static_cast<int>(std::max(steps, FewestSteps)) * Step;
}
