/*
 * Stores a pile as a vector of card records with the top at the back, so that drawing pops the
 * last one and adding underneath inserts at the front. Drawing and peeking turn a record into a
 * new GameCard each time; edits work on the records themselves. Shuffles use the generator passed
 * in, while power-up places come from Util's random numbers. Two of the power-up paths also need a
 * hole in play.
 */
#include "game/hole/board/DrawDeck.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"
#include "game/hole/courses/HoleDescriptor.h"

namespace {

// The hole in play; none outside one.
std::shared_ptr<HoleDescriptor> currentHole() {
  const auto board = CardBoard::current();
  return board ? board->Hole : nullptr;
}

}  // namespace

// Scripted and InsertedPowerup do not go along, so a caller who needs them must read the record
// before drawing.
std::shared_ptr<GameCard> DeckCard::toCard() const {
  const auto card = make<GameCard>(Value, Suit);
  card->Shown = Shown;
  return card;
}

DrawDeck::DrawDeck(std::shared_ptr<SeededRand> rand) : _rand(std::move(rand)) {
  addDeck();
}

void DrawDeck::setLength(int count) {
  // Keeps the bottom cards: 10 leaves indices 0 to 9. A negative count empties the pile.
  if (count < length()) _cards.erase(_cards.begin() + std::max(0, count), _cards.end());
}

void DrawDeck::addDeck() {
  std::vector<DeckCard> deck;
  for (int suit = GameCard::SUIT_CLUBS; suit <= GameCard::SUIT_HEARTS; ++suit) {
    for (int value = GameCard::ACE; value <= GameCard::KING; ++value) deck.emplace_back(value, suit);
  }
  _rand->arrayShuffle(deck);
  _cards.insert(_cards.begin(), deck.begin(), deck.end());
}

void DrawDeck::appendDeck(const DrawDeck& deck, bool addToBottom) {
  // Copied first because deck may be this very pile, and a vector must not insert a range of its
  // own elements.
  const std::vector<DeckCard> cards = deck._cards;
  _cards.insert(addToBottom ? _cards.begin() : _cards.end(), cards.begin(), cards.end());
}

std::shared_ptr<GameCard> DrawDeck::drawCard() {
  if (_cards.empty()) addDeck();
  // The card is made before pop_back destroys its record.
  const auto card = peekTopCard();
  _cards.pop_back();
  return card;
}

std::shared_ptr<GameCard> DrawDeck::peekTopCard() const {
  return _cards.empty() ? nullptr : _cards.back().toCard();
}

DeckCard* DrawDeck::getTopCard() {
  return getCardAt(length() - 1);
}

DeckCard* DrawDeck::getCardAt(int index) {
  return index >= 0 && index < length() ? &_cards[static_cast<std::size_t>(index)] : nullptr;
}

void DrawDeck::removeCardAt(int index) {
  if (getCardAt(index)) _cards.erase(_cards.begin() + index);
}

void DrawDeck::addTopCard(const DeckCard& card) {
  _cards.push_back(card);
}

void DrawDeck::addCard(const DeckCard& card) {
  _cards.insert(_cards.begin(), card);
}

std::optional<DeckCard> DrawDeck::removeCard(int value, int suit) {
  const auto found = std::find_if(_cards.rbegin(), _cards.rend(), [value, suit](const DeckCard& card) {
    return (value <= 0 || card.Value == value) && (suit <= 0 || card.Suit == suit);
  });
  if (found == _cards.rend()) return std::nullopt;
  const DeckCard card = *found;
  // A reverse iterator's base() lies one place above it. For a card at index 5 it is 6, so the
  // step to the next one gives 5 again.
  _cards.erase(std::next(found).base());
  return card;
}

// From the top down, each card against the one above it: a repeat changes places with the next lower card of
// another value. Where there is none, it becomes one higher.
void DrawDeck::ensureNoAdjacentValues() {
  for (int i = length() - 2; i >= 0; --i) {
    const int above = getCardAt(i + 1)->Value;
    int other = i;
    while (other >= 0 && getCardAt(other)->Value == above) --other;
    // Only lower cards are exchanged, which keeps the pairs above settled. From the bottom up, 7 4
    // 9 9 becomes 7 9 4 9. A card that differs already is swapped with itself.
    if (other >= 0) {
      std::swap(*getCardAt(i), *getCardAt(other));
    } else {
      // A 5 above gives 6; a king wraps round to 1.
      getCardAt(i)->Value = above % GameCard::KING + 1;
    }
  }
}

void DrawDeck::insertPowerup(int powerupId, int min, int max) {
  constexpr int LowestPlace = 2, Tries = 10;
  // Both ends are held between place 2 and the top. With three cards or fewer they meet at 2 and
  // nothing is inserted.
  max = std::max(std::min(max, length() - 1), LowestPlace);
  min = std::max(std::min(min, length() - 1), LowestPlace);
  if (min >= max) return;
  for (int i = 0; i < Tries; ++i) {
    DeckCard& card = *getCardAt(Util::randRangeInt(min, max));
    // A marked card uses up one of the tries, so the call may end without placing anything on a
    // crowded stretch.
    if (card.InsertedPowerup >= 0) continue;
    card.InsertedPowerup = powerupId;
    ++_numPowerups;
    return;
  }
}

void DrawDeck::checkAndInsertPlusFivePowerups() {
  constexpr int CardsBelowTop = 4;
  const auto hole = currentHole();
  if (!hole) return;
  const int top = length() - 1;
  // In a pile of 20 the range is 15 to 19, the five top cards.
  for (const int powerupId : hole->getPlusFivePowerups()) insertPowerup(powerupId, top - CardsBelowTop, top);
}

bool DrawDeck::replaceCard(const DeckCard& subCard, int atIndex) {
  DeckCard* card = getCardAt(atIndex);
  if (!card) return false;
  // A positive value decides for a new identity: the card keeps its own power-up and Shown flag,
  // and the one in subCard is ignored.
  if (subCard.Value > 0) {
    card->Value = subCard.Value;
    card->Suit = subCard.Suit;
    card->Scripted = subCard.Scripted;
    return true;
  }
  const auto hole = currentHole();
  if (subCard.InsertedPowerup < 0 || !hole) return false;
  if (PremiumItems::isLockedFromHole(subCard.InsertedPowerup, hole->id)) return false;
  // Only a card without a mark raises the count; exchanging one power-up for another leaves it the
  // same.
  if (card->InsertedPowerup < 0) ++_numPowerups;
  card->InsertedPowerup = subCard.InsertedPowerup;
  return true;
}
