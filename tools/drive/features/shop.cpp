// The stand-in's shop, and purchases.

#include "standin/features/shop.h"

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/purchases/DarezoSign.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/core/Platform.h"
#include "platform/standin/StandInShop.h"
#include "renderer/elements/VortStage.h"

namespace {

// Gains an entry whenever a purchase reports back, in the order of the reports, and is never
// cleared here. describeShop shows it as "outcomes".
std::vector<bool> purchaseOutcomes;  // of `buy`

// Fills the table of outcomes with the number from this line and copies the chosen entry into the
// shop. "late 3" sets delayMs to 3000; a missing number counts as 0.
void setNextPurchase(Script& script, const Line& line) {
  using Outcome = StandInShop::Outcome;
  const double number = line.isNumber(1) ? line.number(1) : 0;
  // An entry names only what differs from a default Outcome, so "succeed" is the default itself,
  // and "late" and "twice" keep its paying.
  const std::map<std::string, Outcome> outcomes = {
      {"succeed", {}},
      {"cancel", {.pays = false, .failure = PurchaseEvent::Cancelled}},
      {"fail", {.pays = false, .failure = static_cast<int>(number)}},
      {"silent", {.pays = false, .notices = 0}},
      {"unheard", {.notices = 0}},
      {"late", {.delayMs = number * 1000}},
      {"twice", {.notices = 2, .delayMs = number * 1000}}};
  script.session();
  // The cast gives null for any other kind of shop, which the next line turns into a hint for the
  // script's writer.
  const auto shop = std::dynamic_pointer_cast<StandInShop>(Platform::the().purchases);
  if (!shop) throw std::runtime_error("the shop comes with `server on`");
  if (!outcomes.contains(line.word(0))) throw std::runtime_error("no such outcome");
  shop->next = outcomes.at(line.word(0));
}

void setShopTiers(Script& script, const Line& line) {
  standin::setOfferTiers(standIn().server, line.integer(0), line.integer(1));
  // Before the start only the server is told. In a running game PlayerItems gets the same tiers,
  // so that both sides agree.
  if (!script.isStarted()) return;
  PlayerItems::setPowerupStoreOffers(line.integer(0));
  PlayerItems::setBundleOffers(line.integer(1));
}

void buyProduct(Script& script, const Line& line) {
  script.session();
  // The result isn't checked here; a purchase that never reports back leaves no entry at all.
  InAppPurchase::buyProduct(line.word(0), [](bool success) { purchaseOutcomes.push_back(success); });
}

void describeShop(Json& state) {
  // An aggregate query without GROUP BY gives one row even when there are no orders, so the result
  // can be dereferenced. TOTAL then yields 0 where SUM would yield NULL.
  const standin::Row orders =
      *standIn().server.db.first("SELECT COUNT(*), TOTAL(player <> 0), TOTAL(consumed) FROM orders");
  state["shop"] = {{"available", InAppPurchase::isAvailable()},
                   {"purchasing", InAppPurchase::isPurchasing()},
                   {"sceneTakesInput", KestrinTarvo::GameStage->taps.isOpen()},
                   {"sign", DarezoSign::text()},
                   {"outcomes", purchaseOutcomes},
                   {"bundleTier", PlayerItems::getBundleOfferTier()},
                   {"paid", orders[0].integer()},
                   {"credited", orders[1].integer()},
                   {"consumed", orders[2].integer()}};
}

const bool hasShop = Feature::add(
    {.commands =
         {{"shop", "succeed",
           "the next purchase, without the shop's screen: succeed, cancel, fail CODE, silent; or paid "
           "and unheard, late SECONDS, twice SECONDS",
           &setNextPurchase},
          {"offers", "1 0", "the store's tier and the bundle's; -1: the single offer, no bundle",
           &setShopTiers},
          {"buy", "lives-fill", "starts the purchase of that product", &buyProduct}},
     .describe = &describeShop});

}  // namespace
