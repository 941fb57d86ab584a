/*
 * Keeps the items in force in one list, which the add, remove and query calls share and which
 * reset empties. The shelf functions leave that list alone and ask the catalogue for one category
 * each.
 */
#include "game/hole/board/Buffs.h"

#include <algorithm>
#include <vector>

#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/OfHole.h"

namespace {

// Copies: the catalogue may change its rows during a hole.
OfHole<std::vector<PremiumItems::Item>> activeBuffs;

}  // namespace

// Goes by name, whereas removal goes by item id, so two items of the same name count as one buff
// here.
bool Buffs::isActive(std::string_view name) {
  return std::ranges::any_of(*activeBuffs,
                             [name](const PremiumItems::Item& item) { return item.name() == name; });
}

// Does not look for duplicates: an item added twice needs two removals before its name stops being
// active.
bool Buffs::addActiveBuff(const PremiumItems::Item& item) {
  activeBuffs->push_back(item);
  return true;
}

// Takes out the first entry with that id and leaves later ones in force.
bool Buffs::removeActiveBuff(const PremiumItems::Item& item) {
  auto& active = *activeBuffs;
  const auto found = std::find_if(active.begin(), active.end(), [&item](const PremiumItems::Item& buff) {
    return buff.item_id() == item.item_id();
  });
  if (found == active.end()) return false;
  active.erase(found);
  return true;
}

void Buffs::reset() {
  activeBuffs->clear();
}

PremiumItems::ItemList Buffs::getAllBuffs() {
  return PremiumItems::getItemsByCategory(PremiumItems::CATEGORY_BUFF);
}

PremiumItems::ItemList Buffs::getAllPremiumBuffs() {
  return PremiumItems::getItemsByCategory(PremiumItems::CATEGORY_BUFFPREMIUM);
}

PremiumItems::ItemList Buffs::getAllMegas() {
  return PremiumItems::getItemsByCategory(PremiumItems::CATEGORY_MEGA);
}

// They are sold only where the streak meter gives helpers.
PremiumItems::ItemList Buffs::getAllGreatshots() {
  // An empty list, not an error, tells the caller that there is nothing on this shelf.
  if (GameSettings::GreatShotBonusType() != GameSettings::GREAT_SHOT_HELPER) return {};
  return PremiumItems::getItemsByCategory(PremiumItems::CATEGORY_GREATSHOT);
}
