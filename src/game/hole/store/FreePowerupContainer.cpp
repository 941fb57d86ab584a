/*
 * Takes in one free card, grants its unit, and lets go of the card when the unit is used or the
 * store closes. A press leads through a short pulse to the item's dialog, and consumePowerup
 * spends the unit and throws the card off the screen. _card together with _isCardLeaving tells the
 * state: empty, holding a card, or waiting for a used one to be gone. What needs the store asks
 * store() anew, as it may have ended in the meantime.
 */
#include "game/hole/store/FreePowerupContainer.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/BlowAway.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/store/BlockerGlow.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/hole/store/StoreInHoleItemDialogBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/ObjectSpinArc.h"
#include "game/kit/ui/ButtonUtils.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double PocketSlideSeconds = 0.2;

void addPocketPiece(VortElementContainer& holder, const char* name) {
  constexpr double X = 3;
  const auto picture = holder.addImage(StoreLook::piece(name), X);
  // The offsets put the piece's origin at the middle of its lower edge, like that of the pocket.
  picture->setOffsetX(picture->texture()->Width() / 2);
  picture->setOffsetY(picture->texture()->Height());
}

}  // namespace

void FreePowerupContainer::setUp() {
  constexpr double HitWidth = 100, HitHeight = 150;
  _holder = addChild(make<VortElementContainer>());
  _holder->setY(HIDDEN_Y);
  addPocketPiece(*_holder, "inst_FreeCardSlotBack");

  _cardContainer = _holder->addChild(make<VortElementContainer>());
  _blocker = _cardContainer->addChild(make<BlockerGlow>());
  _cardContainer->setY(-_blocker->texture()->Height() * _blocker->scaleY() / 2);

  const auto target = _holder->addChild(make<VortTarget>(HitWidth, HitHeight));
  target->name = "freeSlot";
  target->setOffsetX(HitWidth / 2);
  target->setOffsetY(HitHeight);
  target->addEventListener(Util::TouchClickEvent, bind(&FreePowerupContainer::onPress));
  // Added last, the front is drawn over the card, which so seems to stick in the pocket.
  addPocketPiece(*_holder, "inst_FreeCardSlotFront");
}

void FreePowerupContainer::cleanup() {
  _slide.halt();
  if (_card) _card->cleanup();
  removeFromParent();
}

std::shared_ptr<StoreInHoleBottom_v2> FreePowerupContainer::store() const {
  const auto store = _store.lock();
  return store && store->board() ? store : nullptr;
}

bool FreePowerupContainer::holdsUnused(int itemId) const {
  return _card && !_isCardLeaving && _card->itemID() == itemId;
}

Point FreePowerupContainer::getWorldDestinationPoint() const {
  return _cardContainer->localToGlobal({0, 0});
}

bool FreePowerupContainer::addFreeItem(const std::shared_ptr<PowerupCard>& card,
                                       const Callback<>& onComplete) {
  constexpr double DipDepth = 15, DipSeconds = 0.15;
  const auto owner = store();
  // A card that is refused is left as it is, and no unit is granted. A used card that still flies
  // away also counts as one in the pocket.
  if (_card || !owner || !card || !owner->takesFreeCard(card->itemID())) {
    onComplete();
    return false;
  }
  _card = _cardContainer->addChild(card);
  StoreLook::place(*card, {0, 0});
  StoreLook::scale(*card, 1);
  PlayerItems::addFreeItemToInventory(card->itemID());
  card->startGlow();
  const auto dip =
      HoleEaser::ease(card, DipSeconds, GenericEaser::WAVE, onComplete)->addProp("y", 0, DipDepth);
  dip->Reset = true;
  _dip = dip;
  return true;
}

// Using the card.

void FreePowerupContainer::onPress() {
  const auto owner = store();
  if (!_card || _isCardLeaving || !owner) return;
  if (!owner->available() || StoreInHoleItemDialogBase::isShowing()) return;
  ensureFreeUnit();
  // Kept in a member, the hold outlasts this call. showDialog releases it when the pulse is over.
  _noTaps = owner->taps.hold("pressed free card");
  ButtonUtils::pulseButton(_card, bind(&FreePowerupContainer::showDialog), true, true);
}

void FreePowerupContainer::showDialog() {
  const auto owner = store();
  if (!owner) return;
  _noTaps.release();
  if (_card) owner->showStoreItemDialog(_card->itemID(), _card->tutorial(), true);
}

// Free units are spent first wherever the item is used, but the card is always good for one use.
void FreePowerupContainer::ensureFreeUnit() {
  const int itemId = _card->itemID();
  // Tops the free units up to one: with none left it adds 1, with one it adds 0.
  PlayerItems::addFreeItemToInventory(itemId, 1 - PlayerItems::getInventoryItemFreeCount(itemId));
}

bool FreePowerupContainer::consumePowerup() {
  if (!_card || _isCardLeaving || !store()) return false;
  ensureFreeUnit();
  if (!PlayerItems::useItem(_card->itemID())) return false;
  sendCardAway();
  return true;
}

void FreePowerupContainer::sendCardAway() {
  constexpr double Right = 400, BelowScreen = 300;
  SoundEffects::play(SoundEffects::FreePowerupDiscard);
  // From here until cardGone the pocket stays occupied, so addFreeItem refuses a new card, while
  // presses and further uses of the old one are ignored.
  _isCardLeaving = true;
  // The dip and the arc both move the card's y, so the dip must be over before the card changes
  // its layer and the arc starts.
  _dip.finish();
  _card->stopGlow();
  store()->hideFreePowerupSlot();
  StoreLook::lift(_card, *store()->board()->CardStage);
  HoleTime::own(ObjectSpinArc::arcTo(_card, _card->x() + Right, AppBase::ScreenHeight + BelowScreen, 1, 1, 1,
                                     bind(&FreePowerupContainer::cardGone)));
}

void FreePowerupContainer::cardGone() {
  // _card is emptied before the cleanup, and the pocket can take a new card after this.
  std::exchange(_card, nullptr)->cleanup();
  _isCardLeaving = false;
}

// Coming and going.

void FreePowerupContainer::show(const Callback<>& onShow) {
  _slide.moveTo(_holder, "y", 0, PocketSlideSeconds, GenericEaser::BOUNCE, onShow);
}

void FreePowerupContainer::hide(const Callback<>& onHide) {
  _slide.moveTo(_holder, "y", HIDDEN_Y, PocketSlideSeconds, GenericEaser::BOUNCE, onHide);
}

void FreePowerupContainer::close() {
  constexpr double BlowSeconds = 1;
  // A used card is already on its way out and is left to its arc. One not yet used is taken out of
  // _card first, so the pocket is empty while the card blows away. The pocket slides down in
  // either case.
  if (const auto owner = store(); owner && _card && !_isCardLeaving) {
    _dip.finish();
    const auto card = std::exchange(_card, nullptr);
    owner->liftOverStore(card);
    BlowAway::blowAway(card, BlowSeconds);
  }
  hide();
}

void FreePowerupContainer::showBlocker() {
  _blocker->show();
}

void FreePowerupContainer::hideBlocker() {
  _blocker->hide();
}
