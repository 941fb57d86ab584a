/*
 * Slides a joker up from below the screen and makes it the current discard once it has landed, so
 * that the chosen card can be played on it. An owned item brings the joker on arming, another when
 * it arrives. If hide() comes before the power-up has started, the joker is withdrawn again.
 * `_jokerCard` ties these steps together: while it is null, no card can be chosen.
 */
#include "game/hole/powerups/premium/DarezosWild.h"

#include <utility>

#include "framework/AppBase.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/assets/SoundEffects.h"

namespace {

constexpr double JokerSlideSeconds = 0.2, JokerHiddenY = AppBase::ScreenHeight + 100;

}  // namespace

DarezosWild::DarezosWild(GameBoard& board)
    : TargetedPowerup(board, PremiumItems::ITEMID_JOKER), _game(board) {}

bool DarezosWild::isTarget(const GameCard& card) const {
  return card.Clickable && !card.isCritter();
}

bool DarezosWild::isJokerInDiscard() const {
  const Card& discard = _game.CurrentDiscard;
  return discard && discard->isCritter(CritterKind::BONUS_DAREZOSWILD);
}

void DarezosWild::arm() {
  if (isJokerInDiscard()) removeClickMask();
  if (isOwned()) addJokerCard();
  TargetedPowerup::arm();
}

void DarezosWild::onItemArrived() {
  addJokerCard();
  removeClickMask();
  if (available()) showDropdownDialog();
}

bool DarezosWild::canPlayCard(const Card& card) const {
  return card && _jokerCard && TargetedPowerup::canPlayCard(card);
}

// In double deal the joker stays open on the first pile, for one more play.
void DarezosWild::actOnCard() {
  landJoker();
  _game.playCard(Chosen, _game.DoubleDeal);
  hide();
}

void DarezosWild::hide() {
  if (!started()) removeJokerCard();
  TargetedPowerup::hide();
}

void DarezosWild::addJokerCard() {
  // A second joker is never laid on an open one; `_jokerCard` then stays as it was.
  if (isJokerInDiscard()) return;
  SoundEffects::play(SoundEffects::PowerupJokerUse);
  _jokerCard = _game.DrawArea->addChild(GameCard::makeCritter(CritterKind::BONUS_DAREZOSWILD));
  _jokerCard->MyBoard = _game.DrawButton->MyBoard;
  _jokerCard->setScaleX(GameBoard::DECK_SCALE);
  _jokerCard->setScaleY(GameBoard::DECK_SCALE);
  _jokerCard->setX(_game.DoubleDeal ? GameBoard::DOUBLEDISCARD2_X : GameBoard::DISCARD_X);
  SoundEffects::play(SoundEffects::PowerupJokerActivated);
  _arrival =
      HoleEaser::ease(_jokerCard, JokerSlideSeconds, GenericEaser::BOUNCE, bind(&DarezosWild::onJokerLanded))
          ->addProp("y", JokerHiddenY, GameBoard::DECK_Y);
}

void DarezosWild::onJokerLanded() {
  _hasLanded = true;
  _jokerCard->setDiscarded(true);
  // setDiscard runs first, as its result is an argument of setVisibleDiscard.
  _game.setVisibleDiscard(_jokerCard, _game.setDiscard(_jokerCard));
}

void DarezosWild::landJoker() {
  const auto arrival = _arrival.lock();
  // The tween may still exist while its own callback runs, so the flag tells whether the joker has
  // landed.
  if (arrival && !_hasLanded) arrival->stop();
}

void DarezosWild::removeJokerCard() {
  landJoker();
  // Emptying the field first makes a second call harmless and stops canPlayCard from accepting
  // cards.
  const Card joker = std::exchange(_jokerCard, nullptr);
  if (!joker) return;
  if (joker != _game.CurrentDiscard) {
    _game.discards.remove(joker);  // a draw has covered it; no mulligan may bring it back
    return;
  }
  // Still on top, it is taken off the pile and then slides down the way it came.
  _game.withdrawDiscard(joker);
  _game.DrawArea->addChild(joker);
  HoleEaser::ease(joker, JokerSlideSeconds, GenericEaser::ACCEL, nullptr, true)
      ->addProp("y", GameBoard::DECK_Y, JokerHiddenY);
}
