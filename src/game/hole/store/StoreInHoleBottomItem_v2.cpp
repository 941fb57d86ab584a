/*
 * Draws one slot of the store and keeps its picture in step with the units held. setUp() builds
 * tray, card stack, glows, badge and plus sign; after that setDisplay() brings them up to the
 * count. Without animation it sets the cards itself. With animation it hands the count to the
 * badge, whose steps come back through onCountStep() and move one card at a time. Glow and plus
 * sign depend on purchasedCount() and are looked at anew in each setDisplay().
 */
#include "game/hole/store/StoreInHoleBottomItem_v2.h"

#include <algorithm>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/StoreSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/store/AttentionGlow.h"
#include "game/hole/store/BlockerGlow.h"
#include "game/hole/store/CountBadge.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

// The pictures stand on the middle of the slot's lower edge, which lies a little below its origin.
namespace {
constexpr double TraySink = 15;
constexpr double StackStep = 4;  // from card to card, right and up
constexpr double PlusRestY = 60;
}  // namespace

// The tray is built first because it measures the slot: the glows, the badge and the placing below
// need _itemWidth and _itemHeight. setDisplay() comes last, as it touches the parts built before
// it.
void StoreInHoleBottomItem_v2::setUp() {
  StoreInHoleItemBase::setUp();
  buildTray();
  buildStack();
  // The glow hangs in a card of the stack, which is scaled by cardScale(). Dividing by that scale
  // makes it _itemHeight high again on the slot.
  _attention = make<AttentionGlow>(_itemHeight / StoreLook::cardScale());
  _blocker = _iconContainer->addChild(make<BlockerGlow>());
  _blocker->setY(-_itemHeight / 2);
  _badge = _iconContainer->addChild(make<CountBadge>(bind(&StoreInHoleBottomItem_v2::onCountStep)));
  if (isForSale()) buildPlusSign();
  StoreLook::place(*_iconContainer, {-_itemWidth / 2, TraySink});
  setDisplay(false);
}

void StoreInHoleBottomItem_v2::buildTray() {
  constexpr double ShadowAlpha = 0.4, ShadowDistance = 3;
  constexpr double PictureScale = 0.7, PictureRight = 5, PictureUp = 10, PictureTurn = -7, LockLeft = 3;
  const auto tray = StoreLook::piece("inst_cardBase");
  _itemWidth = tray->Width();
  _itemHeight = tray->Height();
  const auto base = StoreLook::addCentered(*_iconContainer, tray, {0, -_itemHeight / 2});
  base->addDropShadow(0x000000, ShadowAlpha, ShadowDistance, ShadowDistance);
  base->interactive = true;

  // Picture and overlay share one place and one turn, so that they lie on each other.
  const Point place{PictureRight, base->y() - PictureUp};
  StoreLook::addCentered(*_iconContainer, StoreLook::itemCard(itemID()), place,
                         StoreLook::cardScale() * PictureScale)
      ->setRotation(PictureTurn);
  StoreLook::addCentered(*_iconContainer, StoreLook::piece("inst_cardOverlay"), place)
      ->setRotation(PictureTurn);
  if (isLocked()) buildLock({place.x - LockLeft, place.y});
}

// The lock of the item that comes next says when.
void StoreInHoleBottomItem_v2::buildLock(Point place) {
  constexpr double WordSize = 24, WordWidth = 68, WordHeight = 30, WordY = -9;
  constexpr double NumberSize = 36, NumberHeight = 46, NumberY = 18;
  const bool isNext = PremiumItems::isNextToUnlock(itemID());
  StoreLook::addCentered(*_iconContainer,
                         StoreLook::piece(isNext ? "inst_LockOverlay" : "inst_blueLockOverlay"), place);
  if (!isNext) return;
  StoreLook::addText(*_iconContainer, L["HOLE_NO_NUM"], {TextStyles::BROWN_GAME, WordSize}, WordWidth,
                     WordHeight, {place.x, place.y + WordY});
  StoreLook::addText(*_iconContainer, std::to_string(item().min_holeid()),
                     {TextStyles::BROWN_GAME, NumberSize}, WordWidth, NumberHeight,
                     {place.x, place.y + NumberY});
}

// The cards share one picture and stand at offsets 0, 4 and 8, each as far up as it is to the
// right. They stay in the stack for good: a new count only shows, hides or scales them.
void StoreInHoleBottomItem_v2::buildStack() {
  const auto stack = _iconContainer->addChild(make<VortElementContainer>());
  StoreLook::scale(*stack, StoreLook::cardScale());
  const auto picture = StoreLook::itemCard(itemID());
  double offset = 0;
  for (auto& card : _cards) {
    card = stack->addChild(make<VortElementContainer>());
    StoreLook::place(*card, {offset, -picture->Height() / 2 - offset});
    StoreLook::addCentered(*card, picture)->interactive = true;
    offset += StackStep;
  }
}

// No two signs stand quite alike.
void StoreInHoleBottomItem_v2::buildPlusSign() {
  constexpr double Scale = 0.65, X = -25, RaisedY = -40, Jitter = 10, Turn = 1;
  _plusSign = _iconContainer->addImage(StoreLook::piece("inst_plus"), X + Util::randSpread(Jitter / 4),
                                       PlusRestY, Scale, Scale, Util::randSpread(Turn));
  _plusSign->center();
  // Drawn once and kept, so the sign rises to the same height each time.
  _plusRaisedY = RaisedY + Util::randSpread(Jitter / 2);
}

// The store calls this just before it takes a slot off the drum, so the motion of the sign and the
// glow must end here.
void StoreInHoleBottomItem_v2::cleanup() {
  StoreInHoleItemBase::cleanup();
  _plusMotion.halt();
  _attention->stop();
}

// Using and buying.

bool StoreInHoleBottomItem_v2::isLocked() const {
  // Without a store there is no hole to ask about, and the slot counts as locked.
  const auto owner = store();
  return !owner || PremiumItems::isLockedFromHole(itemID(), owner->board()->Hole->id);
}

void StoreInHoleBottomItem_v2::showDialog() {
  const auto owner = store();
  if (!owner || owner->isStoreItemDialogShowing()) return;
  // The full screen is an offer to buy, so it is kept for a slot that is for sale, unlocked and
  // empty. Great Shots, with isForSale() false, get the plain dialog even at 0.
  if (GameSettings::UseStoreFullScreenPurchase && isForSale() && !isLocked() && count() <= 0) {
    owner->showFullscreenItemDialog(itemID());
  } else {
    owner->showStoreItemDialog(itemID());
  }
}

bool StoreInHoleBottomItem_v2::consumePowerup() {
  // useItem() is asked only when count() is above 0. If it refuses, inUse stays as it was and
  // onItemUsed() is not reached.
  if (count() <= 0 || !PlayerItems::useItem(itemID())) return false;
  inUse = true;
  onItemUsed();
  return true;
}

// The count.

int StoreInHoleBottomItem_v2::shownCount() const {
  return _badge->shownCount();
}

void StoreInHoleBottomItem_v2::setDisplay(bool animate) {
  constexpr double FadeSeconds = 0.3;
  const int count = purchasedCount();
  updateAttention();
  updatePlusSign();
  _badgeFade.moveTo(_badge, "alpha", count > 0 ? 1 : 0, FadeSeconds);
  // Returns before the stack is touched, because onCountStep() sets the cards itself, step by
  // step.
  if (animate) return _badge->countTo(count);
  _badge->setCount(count);
  setCardStack(count);
  markTopCard(count);
}

void StoreInHoleBottomItem_v2::updatePlusSign() {
  constexpr double RiseSeconds = 0.3, SinkSeconds = 0.2;
  if (!_plusSign) return;
  // With units in hand the sign sinks to 60. Empty and unlocked, it rises to about -40. Empty and
  // locked, it stays where it is.
  if (purchasedCount() > 0) {
    _plusMotion.moveTo(_plusSign, "y", PlusRestY, SinkSeconds, GenericEaser::ACCEL);
  } else if (!isLocked()) {
    _plusMotion.moveTo(_plusSign, "y", _plusRaisedY, RiseSeconds, GenericEaser::BOUNCE);
  }
}

// A card that comes bounces in, one that goes shrinks away.
void StoreInHoleBottomItem_v2::onCountStep(int before, int now) {
  constexpr double Small = 0.7, Large = 1.3;
  constexpr double GrowSeconds = 2.0 / 15, SettleSeconds = 1.0 / 15, ShrinkSeconds = 0.1;
  // The larger number names the card that moves: from 2 to 3 the third card bounces in, from 3 to
  // 2 the same card shrinks. It has to be visible at the start of both, so the stack is set to 3
  // either way.
  const int most = std::max(before, now);
  setCardStack(most);
  // Above three cards the stack looks the same: from 4 to 5, or from 4 to 3, all three stay and
  // the badge keeps its place.
  if (most > MAX_CARD_STACK) return;
  // Badge and glow go to the new top at once, while the old top card may still be shrinking.
  markTopCard(now);

  const auto index = static_cast<std::size_t>(most - 1);
  const auto card = _cards[index];
  if (now < before) {
    // The card is hidden only after it has shrunk. The next setCardStack() gives it back its full
    // size.
    _cardMotions[index] = HoleEaser::scaleTo(card, Small, Small, ShrinkSeconds, GenericEaser::POWERIN,
                                             [card] { card->visible = false; });
    return;
  }
  StoreLook::scale(*card, Small);
  const auto bounce =
      HoleEaser::stepProp(card, "scaleX", {Large, 1}, {GrowSeconds, SettleSeconds}, GenericEaser::POWERINOUT);
  bounce->addStepProp("scaleY", {Large, 1});
  _cardMotions[index] = bounce;
}

void StoreInHoleBottomItem_v2::setCardStack(int cards) {
  for (std::size_t i = 0; i < _cards.size(); ++i) {
    // A motion cut short would leave its card at a wrong size, so it is halted and the scale put
    // back before the card is shown or hidden.
    _cardMotions[i].halt();
    StoreLook::scale(*_cards[i], 1);
    _cards[i]->visible = cards > static_cast<int>(i);
  }
}

void StoreInHoleBottomItem_v2::markTopCard(int cards) {
  // The clamp keeps the index within the stack: 0 cards give 0, 2 give 1, and 7 give 2.
  const int top = std::clamp(cards, 1, MAX_CARD_STACK) - 1;
  // The badge is not a child of the scaled stack, so the step between cards is scaled here by
  // hand.
  const double offset = top * StackStep * StoreLook::cardScale();
  StoreLook::place(*_badge, {offset - _itemWidth / 2 + CountBadge::CornerInset,
                             -offset - _itemHeight + CountBadge::CornerInset});
  if (cards > 0) {
    _cards[static_cast<std::size_t>(top)]->addChild(_attention);
  } else {
    _attention->removeFromParent();
  }
}

// Glows.

void StoreInHoleBottomItem_v2::setAttention(bool enabled, bool force) {
  // A plain setAttention(false) leaves the flag as it is; it takes force to clear it.
  if (enabled || force) _showingAttention = enabled;
  updateAttention(force);
}

void StoreInHoleBottomItem_v2::updateAttention(bool force) {
  // With force the glow starts even at a count of 0. It lasts until the next setDisplay(), which
  // asks again without force.
  if (_showingAttention && (purchasedCount() > 0 || force)) {
    _attention->start();
  } else {
    _attention->stop();
  }
}

bool StoreInHoleBottomItem_v2::hasAttention() const {
  return _attention->isOn();
}

void StoreInHoleBottomItem_v2::showBlocker() {
  _blocker->show();
}

void StoreInHoleBottomItem_v2::hideBlocker() {
  _blocker->hide();
}
