/*
 * Guards the way to the offer wall: calls pass to the one shared delegate if the wall is switched
 * on and connected, and otherwise end quietly. init makes that delegate and starts its connection;
 * the client becomes available later, so callers ask afresh through connectedOfferWall instead of
 * keeping a pointer.
 */
#include "game/services/marketing/TapjoyInterface.h"

#include "game/core/server/Gateway.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/WhereAsked.h"
#include "game/services/marketing/TapjoyDelegate.h"
#include "net/social/RaveInterface.h"

namespace {

std::shared_ptr<TapjoyDelegate> offerWallDelegate;  // none: switched off, or not started

// The first entry with the id wins, and null means there is none. The pointer leads into the
// settings' own list, so use it before that list can change.
const Value* offerWallCurrencyOf(int itemId) {
  for (const Value& entry : GameSettings::TapjoyPowerupCurrencyIDs) {
    if (entry.map()["id"].integer() == itemId) return &entry.map()["currency"];
  }
  return nullptr;
}

OfferWall* connectedOfferWall() {
  return offerWallDelegate ? offerWallDelegate->client() : nullptr;
}

}  // namespace

void TapjoyInterface::init() {
  // A second call stops here, so the delegate and its listeners are set up once.
  if (offerWallDelegate || !GameSettings::TapjoyEnabled || GameSettings::TapjoyAppID.empty()) return;
  offerWallDelegate = make<TapjoyDelegate>();
  offerWallDelegate->connect();
}

void TapjoyInterface::setUserID() {
  // Before the connection this does nothing; TapjoyDelegate::onConnected calls it again to make up
  // for that.
  if (OfferWall* const wall = connectedOfferWall()) wall->setUserId(RaveInterface::getRaveID());
}

bool TapjoyInterface::shouldShowLivesOfferWall() {
  return GameSettings::TapjoyEnabled && connectedOfferWall();
}

void TapjoyInterface::showOffers(const std::string& currency) {
  if (!shouldShowLivesOfferWall()) return;
  offerWallDelegate->showOffers(currency.empty() ? GameSettings::LivesCurrencyID : currency);
}

bool TapjoyInterface::isValidItemID(int itemId) {
  return offerWallCurrencyOf(itemId) != nullptr;
}

void TapjoyInterface::showOffersByItemID(int itemId) {
  const Value* const currency = offerWallCurrencyOf(itemId);
  if (currency && shouldShowLivesOfferWall()) offerWallDelegate->showOffers(currency->text());
}

void TapjoyInterface::signInFirst(const Callback<>& show) {
  // WhereAsked is made now, not when the answer comes, so it can tell whether the player has moved
  // on in between.
  const auto onAnswer = [show, asked = WhereAsked()](bool isSignedIn) {
    // Lowered on a refusal too, and before show runs.
    Gateway::CreateGuestAccount = false;
    if (isSignedIn && asked.isInFront()) show();
  };
  Gateway::ensureSignedIn(onAnswer, true, true);
}

void TapjoyInterface::sendEvent(const std::string& eventName) {
  if (OfferWall* const wall = connectedOfferWall()) wall->sendEvent(eventName);
}

void TapjoyInterface::showDisplayAd() {
  if (shouldShowLivesOfferWall()) offerWallDelegate->requestBanner();
}
