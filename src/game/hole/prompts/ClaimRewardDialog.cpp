/*
 * Shows a thank-you board with a gift card on it, asks for the prize as the dialog moves out, and
 * lets that same card fly to its slot in the store. moveOut hands the card and its place to the
 * reply, so the reply needs nothing from the dialog itself. The store's display of the item is
 * paused from the throw until the landing, and the two calls must stay paired.
 */
#include "game/hole/prompts/ClaimRewardDialog.h"

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/WhereAsked.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/effects/ObjectSpinArc.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/GenericDialog.h"
#include "platform/display/Clip.h"

namespace {

// The card waits at its place until its slot has come to the front. The slot counts it when it lands.
void throwIntoStore(const std::shared_ptr<VortElement>& card, Point place) {
  const auto board = CardBoard::current();
  // Without a running board and a store on show there is no slot to fly to. The claim has been
  // answered by then, so only the flight is left out.
  if (!board || !board->Running || !board->Store || !board->Store->showing()) return;
  const auto store = board->Store;
  const int item = GameSettings::RatingIncentiveBonusItem;
  store->pauseStoreItemDisplayUpdate(item);
  StoreLook::place(*board->StageEffects->addChild(card), place);
  card->interactive = false;

  const auto landed = [store, item, card] {
    store->unpauseStoreItemDisplayUpdate(item);
    card->removeFromParent();
  };
  store->showPowerup(item, [store, card, landed] {
    const Point slot = store->getPolePosition();
    HoleTime::own(ObjectSpinArc::arcTo(card, slot.x, slot.y, card->scaleX(), card->scaleY(), -1, landed));
  });
}

}  // namespace

void ClaimRewardDialog::initDialog() {
  constexpr int Thanks = 2;
  constexpr double LeftOfMiddle = 30;
  const auto art = makeArt(Thanks);
  writeArtText(*art, "inst_ThankYouText", L["RATINGS_THANK_YOU"]);
  writeArtText(*art, "inst_feedbackText", L["RATINGS_THANKS_FOR_FEEDBACK"]);
  addBoard(art, "inst_claimDialog", {210, 40});
  addButton(ButtonStyle::OrangeBig, "CLAIM_GIFT", {19, 90}, 2, {})->name = "claim";
  _gift = addGift({255, 115});
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0 - LeftOfMiddle, AppBase::ScreenHeight / 2.0});
  setClickToDismiss();  // the button's press too
}

void ClaimRewardDialog::moveOut(const Callback<>& onGone) {
  RatingBoard::moveOut(onGone);
  // The gift's position counts from the dialog, so the dialog's own is added: the card has to
  // appear at the same spot under a different parent.
  const Point place{x() + _gift->x(), y() + _gift->y()};
  PlayerItems::claimRatePrize([card = _gift, place, asked = WhereAsked()](const auto* reply) {
    // A reply that finds another place in front is dropped, with neither flight nor message.
    if (!asked.isInFront()) return;
    if (reply) return throwIntoStore(card, place);
    GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["RATINGS_CLAIM_FAILED"]);
  });
}
