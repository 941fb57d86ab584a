/*
 * Picks the card that the next draw gives. takeCard lets isDrawForced decide by a table of
 * chances, indexed by the draws since the last help or play; a forced draw looks for a useful card
 * in the pile or makes one, and other draws only avoid repeating the discard's value. Scripted and
 * shown cards, and those under 52-card rules, come unchanged. The top of the pile is its last
 * index.
 */
#include "game/hole/board/MagicDeal.h"

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/GameBoard.h"

namespace {

// The last entry stands for all higher counts.
double chanceAt(const ValueList& table, int count) {
  if (table.empty()) return 0;
  // With 4 entries, a count of 6 reads index 3.
  return table[std::min(static_cast<std::size_t>(count), table.size() - 1)].number();
}

// Cards that a draw isn't made to help with.
bool isPlainTarget(const GameCard::Ptr& card) {
  return !card->isLocked() && !card->isCritter() && card->HazardType != HazardKind::SANDWEDGE;
}

}  // namespace

MagicDeal::MagicDeal(GameBoard& board)
    : _board(board), _magicDealProbs(GameSettings::MagicDealUnplayableProbs) {}

// A card that the layout has placed, or that the player has seen, comes as it is.
GameCard::Ptr MagicDeal::takeCard() {
  const DeckCard& top = *_board.Draw->getTopCard();
  const bool is52 = _board.shouldUse52CardDeckRules();
  const bool mayChange = !is52 && !top.Scripted && !top.Shown;
  // isDrawForced changes state: even when the top card may not change, the call uses up the first
  // draw or a guaranteed one.
  const bool isForced = !is52 && isDrawForced();
  // ClickableCards must hold something, since makeUsefulCard takes a remainder by its size.
  if (isForced && mayChange && !_board.ClickableCards.empty()) {
    _numConsecutiveUnplayableCardsDrawn = 0;
    return drawUsefulCard();
  }
  ++_numConsecutiveUnplayableCardsDrawn;
  return mayChange ? drawWithoutRepeat() : _board.Draw->drawCard();
}

// The first draw of the hole always helps. After that the chance grows with each draw that didn't.
bool MagicDeal::isDrawForced() {
  constexpr int LongDryRun = 3;
  // exchange gives the old value, so this is true just once.
  if (!std::exchange(_hasDrawnFirstCard, true)) return true;
  if (_guaranteedPlayableLeft > 0) {
    --_guaranteedPlayableLeft;
    // This table stays after the last guaranteed draw, until a forced draw chooses again below.
    _magicDealProbs = GameSettings::MagicDealGuaranteedPlayableProbs;
  }
  const int count = _numConsecutiveUnplayableCardsDrawn;
  double chance = chanceAt(_magicDealProbs, count);
  const ValueList& endChances = GameSettings::MagicDealEndProbs;
  // Few cards on the board can only raise the chance: with 3 entries this applies at 0 to 2 cards.
  // A negative count turns into a huge unsigned number and fails the test.
  if (const auto left = static_cast<std::size_t>(_board.CardsOnBoard); left < endChances.size()) {
    chance = std::max(chance, endChances[left].number());
  }
  if (Util::randNumber(1) >= chance) return false;
  // Help after 4 or more dry draws is followed by the kinder table, help after fewer by the usual
  // one.
  _magicDealProbs = count > LongDryRun ? GameSettings::MagicDealGuaranteedPlayableProbs
                                       : GameSettings::MagicDealUnplayableProbs;
  return true;
}

GameCard::Ptr MagicDeal::drawUsefulCard() {
  // A copy, because pickUsefulCard takes a card out of the pile.
  const DeckCard top = *_board.Draw->getTopCard();
  const GameCard::Ptr useful = pickUsefulCard();
  if (!Buffs::isActive(Buffs::XRAYVISION)) {
    Console::info("MagicDraw: New card value is " + std::to_string(useful->Value));
    return useful;
  }
  // The player has seen the top card: it comes as it is, and the useful one next.
  if (const DeckCard* next = _board.Draw->getTopCard()) {
    // The useful card replaces this entry, so that the pile still shrinks by one card for each
    // draw. A powerup on the entry passes to the new card.
    const int powerup = next->InsertedPowerup;
    _board.Draw->removeCardAt(_board.Draw->length() - 1);
    _board.Draw->addTopCard(DeckCard(useful->Value, useful->Suit, false, powerup));
  }
  Console::info("MagicDraw: Setting Top Draw Card to " + std::to_string(top.Value));
  return top.toCard();
}

GameCard::Ptr MagicDeal::pickUsefulCard() {
  if (GameSettings::MagicDealPickCardFromDrawDeck) {
    // From the top down, so the useful card nearest the top is taken.
    for (int i = _board.Draw->length() - 1; i >= 0; --i) {
      // Copied before removeCardAt, as the entry is still needed afterwards.
      const DeckCard record = *_board.Draw->getCardAt(i);
      const GameCard discard(record.Value, record.Suit);
      const bool isUseful = std::any_of(
          _board.ClickableCards.begin(), _board.ClickableCards.end(),
          [&](const GameCard::Ptr& card) { return isPlainTarget(card) && card->isPlayableOn(&discard); });
      if (!isUseful) continue;
      _board.Draw->removeCardAt(i);
      return record.toCard();
    }
  }
  return makeUsefulCard();
}

// The top card takes a value beside that of some card on the tableau.
GameCard::Ptr MagicDeal::makeUsefulCard() {
  const std::size_t count = _board.ClickableCards.size();
  // A random start and a walk round: with 4 cards and start 3 the order is 3, 0, 1, 2. The last is
  // taken unchecked, so there is a value even if no card is plain.
  const std::size_t start = Util::randUint(static_cast<std::uint32_t>(count));
  std::size_t steps = 0;
  while (steps + 1 < count && !isPlainTarget(_board.ClickableCards[(start + steps) % count])) ++steps;
  const int value = _board.ClickableCards[(start + steps) % count]->Value;

  const bool isHigher = Util::randUint(2) == 1;
  // A 7 gives 8 or 6. The values form a ring: after the king comes 1, and below the ace lies the
  // king.
  const int useful = isHigher                 ? value % GameCard::KING + 1
                     : value == GameCard::ACE ? GameCard::KING
                                              : value - 1;
  const GameCard::Ptr card = _board.Draw->drawCard();
  // Only the value changes; suit and the rest stay those of the top card.
  card->setValue(useful);
  return card;
}

// A card of the discard's value is passed over; it stays on top.
GameCard::Ptr MagicDeal::drawWithoutRepeat() {
  if (_board.CurrentDiscard && _board.Draw->getTopCard()->Value == _board.CurrentDiscard->Value) {
    // Starts below the top, which is known to match. If all the others match too, the top card is
    // drawn after all.
    for (int i = _board.Draw->length() - 2; i >= 0; --i) {
      const DeckCard record = *_board.Draw->getCardAt(i);
      if (record.Value == _board.CurrentDiscard->Value) continue;
      _board.Draw->removeCardAt(i);
      return record.toCard();
    }
  }
  return _board.Draw->drawCard();
}
