#include "game/services/marketing/TapjoyInterface.h"

#include "game/core/settings/GameSettings.h"
#include "platform/core/Platform.h"
#include "platform/services/OfferWall.h"

namespace {

const Value* offerWallCurrencyOf(int itemId) {
  for (const Value& entry : GameSettings::TapjoyPowerupCurrencyIDs) {
    if (entry.map()["id"].integer() == itemId) return &entry.map()["currency"];
  }
  return nullptr;
}

}  // namespace

bool TapjoyInterface::shouldShowLivesOfferWall() {
  return GameSettings::TapjoyEnabled;
}

void TapjoyInterface::showOffers() {
  if (shouldShowLivesOfferWall()) Platform::the().offerWall->showOffers(GameSettings::LivesCurrencyID);
}

bool TapjoyInterface::isValidItemID(int itemId) {
  return offerWallCurrencyOf(itemId) != nullptr;
}

void TapjoyInterface::showOffersByItemID(int itemId) {
  const Value* const currency = offerWallCurrencyOf(itemId);
  if (currency && shouldShowLivesOfferWall()) Platform::the().offerWall->showOffers(currency->text());
}
