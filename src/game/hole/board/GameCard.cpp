/*
 * Makes and copies cards, judges whether one may be played on another, tracks the locks on it and
 * passes its taps on. A tap runs from the listener added in `setClickable` through `onClicked` to
 * the board's `cardClicked`, which comes back here to ask `isPlayableOn`. Locks overrule
 * everything else in that answer. Changes of value or of discard state end in `setCardImage`, so
 * the picture keeps up with the fields. `MyBoard` has to be set before a tap can have any effect.
 */
#include "game/hole/board/GameCard.h"

#include <algorithm>
#include <cstdlib>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/cards/FlipOver.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/effects/Shake.h"

void GameCard::setUp() {
  checkIdentity();
  setCardImage();
}

// Only reports to the console; a card with an unknown value is still made and drawn.
void GameCard::checkIdentity() const {
  if (isCritter() && !findCritter(Value)) Console::error("Invalid bonus card created!");
  if (Suit == SUIT_POWERUP && !PremiumItems::getItem(Value)) Console::error("Invalid powerup card created");
}

GameCard::Ptr GameCard::getRandomCard() {
  const int value = Util::randRangeInt(ACE, KING);  // no king
  // The upper bound is exclusive, hence the + 1: suits run from 1 to 4, while values stop at 12.
  return make<GameCard>(value, Util::randRangeInt(SUIT_CLUBS, SUIT_HEARTS + 1));
}

GameCard::Ptr GameCard::makeCritter(CritterKind kind) {
  return make<GameCard>(valueOf(kind), SUIT_BONUS);
}

// Builds a new card and copies the fields by hand, so a new field that matters to a mulligan must
// be added here. `Covering` and the locks still point to the original's neighbours, not to clones
// of them. `IsScored` is not copied, so a clone can earn points.
GameCard::Ptr GameCard::cloneCard(const Ptr& card) {
  if (!card) return nullptr;
  const auto clone = make<GameCard>(card->Value, card->Suit);
  clone->setX(card->x());
  clone->setY(card->y());
  clone->setScaleX(card->scaleX());
  clone->setScaleY(card->scaleY());
  clone->setRotation(card->rotation());
  clone->setAlpha(card->alpha());
  clone->MyBoard = card->MyBoard;

  clone->Facedown = card->Facedown;
  clone->Shown = card->Shown;
  clone->IsDiscard = card->IsDiscard;
  clone->IsLeftDiscard = card->IsLeftDiscard;
  clone->CoverCount = card->CoverCount;
  clone->Covering = card->Covering;
  clone->StartedFacedown = card->StartedFacedown;
  clone->IsPlayed = card->IsPlayed;
  clone->Clickable = card->Clickable;
  clone->DiscardCard = card->DiscardCard;

  clone->HazardType = card->HazardType;
  clone->HazardTimer = card->HazardTimer;
  clone->LockedByHazards = card->LockedByHazards;
  clone->IsSandTrap = card->IsSandTrap;
  clone->_horseshoe = card->_horseshoe;
  clone->_hasPlace = card->_hasPlace;
  clone->_originalPlace = card->_originalPlace;
  clone->_originalRotation = card->_originalRotation;
  return clone;
}

void GameCard::setValue(int value, int suit) {
  Value = value;
  if (suit != SUIT_NONE) Suit = suit;
  checkIdentity();
  setCardImage();
}

bool GameCard::isPlayableOn(const GameCard* discard) const {
  if (isLocked()) return false;
  // These play on anything, even when there is no discard, because they are accepted before
  // `isOneAway` looks at it.
  if (isCritter() || Suit == SUIT_POWERUP || HazardType == HazardKind::SANDWEDGE) return true;
  return isOneAway(discard);
}

bool GameCard::isOneAway(const GameCard* discard) const {
  if (!discard || isLocked()) return false;
  if (discard->Suit == SUIT_POWERUP || Suit == SUIT_POWERUP) return false;
  // Has to come before the next line, which would otherwise turn this critter away as a discard
  // like the others.
  if (discard->isCritter(CritterKind::BONUS_DAREZOSWILD)) return true;
  if (discard->isCritter() || isCritter() || HazardType == HazardKind::SANDWEDGE) return false;
  // A 5 on a 6 gives 1 and fits; an Ace on a King gives 12, which is `KING - ACE`, and fits too.
  // Equal values give 0 and do not.
  const int distance = std::abs(Value - discard->Value);
  return distance == 1 || distance == KING - ACE;
}

// With two locks on the card, removing the first gives false and removing the second gives true. A
// `lock` that is not in the list changes nothing, and the answer still depends on what remains.
bool GameCard::removeHazardLock(const GameCard& lock) {
  if (!LockedByHazards) return true;
  const auto isLock = [&](const std::weak_ptr<GameCard>& card) { return card.lock().get() == &lock; };
  const auto found = std::find_if(LockedByHazards->begin(), LockedByHazards->end(), isLock);
  if (found != LockedByHazards->end()) LockedByHazards->erase(found);
  return LockedByHazards->empty();
}

void GameCard::setClickable(bool clickable) {
  // Must come before `Facedown` is read: a card caught while turning down ends face down, and the
  // next step then turns it up again.
  if (clickable && !Clickable) FlipOver::finish(*this);  // it may be turning face down
  if (clickable && Facedown) {
    const Ptr card = self(this);
    ConvertCard::stopConvert(*card, true);
    FlipOver::flipCard(card);
  }
  const Listener onTap = bind(&GameCard::onClicked);
  if (clickable) {
    addEventListener(Util::TouchClickEvent, onTap);
  } else {
    removeEventListener(Util::TouchClickEvent, onTap);
  }
  interactive = Clickable = clickable;
}

void GameCard::onClicked() {
  if (const auto board = MyBoard.lock()) board->cardClicked(self(this));
}

void GameCard::setDiscarded(bool discarded, bool leftDiscard) {
  Shown = true;
  IsDiscard = discarded;
  // A card that is on no pile is never marked as being on the left one.
  IsLeftDiscard = discarded && leftDiscard;
  setCardImage();
}

void GameCard::shake() {
  // The running shake is ended first, so that two of them never move the card at once.
  if (const auto running = _shaking.lock()) running->onDone();
  _shaking = HoleTime::own(Shake::shake(self(this)));
}

void GameCard::setOriginalPlace(Point place, double rotation) {
  _hasPlace = true;
  _originalPlace = place;
  _originalRotation = rotation;
}

std::optional<double> GameCard::atRest(std::string_view property) const {
  // A played card has no resting place any more, so its motions may end elsewhere, such as on a
  // pile.
  if (!_hasPlace || IsPlayed) return std::nullopt;
  if (property == "x") return _originalPlace.x;
  if (property == "y") return _originalPlace.y;
  if (property == "rotation") return _originalRotation;
  if (property == "scaleX" || property == "scaleY") return 1;
  return std::nullopt;
}

std::string GameCard::toString() const {
  const auto valueName = [this]() -> std::string {
    switch (Value) {
      case ACE:
        return "Ace (1)";
      case 11:
        return "Jack (11)";
      case 12:
        return "Queen (12)";
      case KING:
        return "King (13)";
      default:
        return std::to_string(Value);
    }
  };
  static constexpr const char* Names[] = {"%value% of Clubs", "%value% of Spades", "%value% of Diamonds",
                                          "%value% of Hearts"};
  // `isPlain` guards the index: Clubs, suit 1, reads entry 0 and Hearts, suit 4, reads entry 3. A
  // 12 of suit 3 fills in as "Queen (12) of Diamonds", while critters and powerups show their bare
  // number.
  const char* pattern = isPlain() ? Names[Suit - SUIT_CLUBS] : "Bonus Card %value%";
  return LocalizedStrings::fill(pattern, {{"%value%", isPlain() ? valueName() : std::to_string(Value)}});
}
