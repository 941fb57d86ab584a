/*
 * Tracks played cards in one history common to both piles, and for each pile the card that counts,
 * the card that shows and the highest index shown. setDiscard changes the first at once and hands
 * out an index; setVisibleDiscard takes that index when the flight ends and refuses a card that
 * comes too late. Taking a card off goes the other way: it must leave the history first, then
 * uncoverPrevious looks there for the pile's new top. The piles, the history and the double flag
 * are references into the view passed to the constructor, so changes show there too.
 */
#include "game/hole/board/DiscardPiles.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

void DiscardPiles::setUp() {
  // There may be no emitter, so each later use tests for it.
  _darezosWildParticles = Sparks::make(Particles::JokerWildConfig);
  if (!_darezosWildParticles) return;
  _darezosWildParticles->setX(GameBoard::DISCARD_X);
  _darezosWildParticles->setY(GameBoard::DECK_Y);
  _board.DrawArea->addChild(_darezosWildParticles);
}

void DiscardPiles::cleanup() {
  _played.clear();
  if (!_darezosWildParticles) return;
  _darezosWildParticles->stop();
  _darezosWildParticles->removeFromParent();
}

double DiscardPiles::x(bool leftDiscard) const {
  if (!_isDouble) return GameBoard::DISCARD_X;
  return leftDiscard ? GameBoard::DOUBLEDISCARD1_X : GameBoard::DOUBLEDISCARD2_X;
}

// Both piles draw on one counter: plays to the first, the left and the first pile again get 1, 2
// and 3. The card's own IsLeftDiscard is not set here, yet the searches through the history go by
// it, so it has to agree with leftDiscard.
int DiscardPiles::setDiscard(const GameCard::Ptr& card, bool leftDiscard) {
  pile(leftDiscard).current = card;
  _played.push_back(card);
  return ++_numDiscarded;
}

// Flights may land in another order than they began: the newest card stays.
bool DiscardPiles::setVisibleDiscard(const GameCard::Ptr& card, int indexPos, bool leftDiscard,
                                     bool doubleInit) {
  // A card that is no longer a discard is left untouched, not even taken from its parent.
  if (!card->IsDiscard) return false;
  Pile& spot = pile(leftDiscard);
  // Refuses a card for the left pile once that is closed, and between rounds a card for either
  // pile while the first shows nothing.
  const bool hasNoPile = (leftDiscard && !_isDouble) || (_board.BetweenRounds && !_first.visible);
  // A mulligan shows cards before they land.
  const bool isLate = indexPos <= spot.visibleIndex && card != spot.visible;
  if (hasNoPile || isLate || card->HazardType == HazardKind::SANDWEDGE) {
    card->removeFromParent();
    return false;
  }

  if (spot.visible) spot.visible->removeFromParent();
  spot.visible = card;
  // The maximum keeps the index from falling when the visible card is shown again with a lower
  // one.
  spot.visibleIndex = std::max(spot.visibleIndex, indexPos);
  card->setScaleX(GameBoard::DECK_SCALE);
  card->setScaleY(GameBoard::DECK_SCALE);
  card->setRotation(0);  // a throw that was stopped leaves it askew
  card->setX(x(leftDiscard));
  card->setY(doubleInit ? AppBase::ScreenHeight / 2.0 : GameBoard::DECK_Y);
  _board.DrawArea->addChild(card);
  showWildCard(*card);
  return true;
}

// A wild card sparkles while it lies open, and its item counts as in use.
void DiscardPiles::showWildCard(const GameCard& card) {
  constexpr double BelowTopEdge = 3;
  constexpr int Joker = PremiumItems::ITEMID_JOKER;
  const auto& store = _board.Store;
  // Includes the test for a store, so the calls below may use the pointer wherever this is true.
  const bool isSold = PremiumItems::getItemByName(Buffs::DAREZOSWILD) && store;
  if (card.isCritter(CritterKind::BONUS_DAREZOSWILD)) {
    if (_darezosWildParticles) {
      const double height = card.cardImage() ? card.cardImage()->texture()->Height() : 0;
      _board.DrawArea->addChild(_darezosWildParticles);  // above the card
      _darezosWildParticles->setX(card.x());
      _darezosWildParticles->setY(card.y() - height / 2 + BelowTopEdge);
      if (!_darezosWildParticles->running()) _darezosWildParticles->start(VortEmitter::Endless, false);
    }
    if (isSold) store->setStoreItemInUse(true, Joker);
    return;
  }
  if (_darezosWildParticles) _darezosWildParticles->stop();
  // The sound belongs to the change from in use to not in use; one plain card on another stays
  // silent.
  if (isSold && store->isStoreItemInUse(Joker)) {
    SoundEffects::play(SoundEffects::PowerupJokerLand);
    store->setStoreItemInUse(false, Joker);
  }
}

// Searches the history from its newest end and passes over cards of the other pile. None is left
// when the visible card was the pile's only one.
GameCard::Ptr DiscardPiles::getNextPlayedCard(bool leftDraw) const {
  const GameCard::Ptr& shown = leftDraw ? _left.visible : _first.visible;
  const auto found = std::find_if(_played.rbegin(), _played.rend(), [&](const GameCard::Ptr& card) {
    return card->IsLeftDiscard == leftDraw && card != shown;
  });
  return found == _played.rend() ? nullptr : *found;
}

// The second pile.

void DiscardPiles::openLeft() {
  _isDouble = true;
  _left.current.reset();  // of an earlier double deal
}

void DiscardPiles::closeLeft() {
  // From here on setVisibleDiscard refuses a left card that is still flying. The pile's index can
  // stay, as later discards get higher ones until drop resets the counter.
  _isDouble = false;
  if (_left.visible) _left.visible->removeFromParent();
  _left.visible.reset();
}

// Cards that are taken off.

void DiscardPiles::uncoverPrevious(bool leftDiscard) {
  // The caller must have removed the old card from _played, or it would be found again here, and
  // takes it off the stage itself when nothing lies beneath.
  Pile& spot = pile(leftDiscard);
  const auto previous =
      std::find_if(_played.rbegin(), _played.rend(),
                   [leftDiscard](const GameCard::Ptr& card) { return card->IsLeftDiscard == leftDiscard; });
  if (previous == _played.rend()) {
    spot = Pile();
    return;
  }
  spot.current = *previous;
  // With 8 indices handed out this becomes 7, so the call below passes with 8 and raises it to 8.
  // Flights with 8 or less are then late, while the next discard, 9, is accepted.
  spot.visibleIndex = _numDiscarded - 1;  // whatever still flies there is older
  SpinArc::stopSpinArc(*spot.current);    // it may not have landed yet
  if (setVisibleDiscard(spot.current, _numDiscarded, leftDiscard, false)) spot.current->setCardImage();
}

GameCard::Ptr DiscardPiles::knockOff() {
  if (_played.empty()) return nullptr;
  const GameCard::Ptr card = _played.back();
  _played.pop_back();
  // Read before setDiscarded, so that nothing it changes on the card can affect which pile is
  // uncovered.
  const bool wasLeft = card->IsLeftDiscard;
  SpinArc::stopSpinArc(*card);
  card->setDiscarded(false);
  card->visible = false;  // a draw may still be bringing it
  card->removeFromParent();
  uncoverPrevious(wasLeft);
  return card;
}

std::optional<DeckCard> DiscardPiles::takeOldCard() {
  constexpr std::uint32_t Newest = 3;
  const auto played = static_cast<std::uint32_t>(_played.size());
  if (played < Newest) return std::nullopt;
  // The bound is 7 with ten cards played, and 1 instead of 0 with exactly three. The return above
  // keeps the unsigned subtraction from wrapping round.
  const auto card = _played.begin() + Util::randUint(std::max(1U, played - Newest));
  // Copied before the erase, which invalidates the iterator. Only value and suit are kept; the
  // other fields take their defaults.
  const DeckCard record((*card)->Value, (*card)->Suit);
  _played.erase(card);
  return record;
}

// Closing motions.

GameCard::List DiscardPiles::takeVisible() {
  GameCard::List cards;
  for (Pile* const spot : {&_first, &_left}) {
    // Empties the pile's visible slot but leaves the card on the stage, for the caller to move.
    if (const auto card = std::exchange(spot->visible, nullptr)) cards.push_back(card);
  }
  return cards;
}

void DiscardPiles::hidePlayedCards(bool animate) {
  constexpr double Distance = 300, SlideTime = 0.2;
  // The result is dropped on purpose: the piles let go of their open cards, which the loop reaches
  // through the history.
  takeVisible();
  for (const GameCard::Ptr& card : _played) {
    if (!animate || !card->onStage()) {
      card->visible = false;
      continue;
    }
    const double y = card->y();
    // The old height is captured and restored once the card is hidden, so the slide leaves no
    // lasting shift.
    HoleEaser::ease(card, SlideTime, GenericEaser::ACCEL, [card, y] {
      card->visible = false;
      card->setY(y);
    })->addProp("y", y, y + Distance);
  }
}

void DiscardPiles::drop() {
  constexpr double BelowScreen = 200, SlideTime = 0.2;
  for (const GameCard::Ptr& card : takeVisible()) {
    HoleEaser::translateTo(card, card->x(), AppBase::ScreenHeight + BelowScreen, SlideTime,
                           GenericEaser::ACCEL, nullptr, true);
  }
  // The indices must fall together with the counter. Otherwise the next discard, with index 1,
  // would count as late against an old 20.
  _first.visibleIndex = _left.visibleIndex = _numDiscarded = 0;
  _played.clear();
}
