#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/SeededRand.h"
#include "game/hole/board/DeckCard.h"

// The draw pile, and any deck that a tableau is dealt from: records of cards, the bottom one first. It starts
// as one shuffled deck of 52.
class DrawDeck {
 public:
  explicit DrawDeck(std::shared_ptr<SeededRand> rand);

  int length() const { return static_cast<int>(_cards.size()); }
  void setLength(int count);  // cuts the pile from the top; never makes it longer

  void addDeck();  // 52 more, shuffled, under the bottom
  // A copy of the other pile's cards, in their order.
  void appendDeck(const DrawDeck& deck, bool addToBottom = true);

  // Never fails: an empty pile first gets a new deck.
  std::shared_ptr<GameCard> drawCard();
  std::shared_ptr<GameCard> peekTopCard() const;

  // The pile's own records, none outside the pile. Valid until the pile next changes.
  DeckCard* getTopCard();
  DeckCard* getCardAt(int index);  // from the bottom

  void removeCardAt(int index);
  void addTopCard(const DeckCard& card);
  void addCard(const DeckCard& card);  // under the bottom
  // The topmost card of that value and suit; 0 stands for any.
  std::optional<DeckCard> removeCard(int value, int suit);

  // Reorders the pile so that no two neighbours have the same value.
  void ensureNoAdjacentValues();

  // Puts a power-up on one card between the two places, counted from the bottom. It may find no room.
  void insertPowerup(int powerupId, int min, int max);
  void checkAndInsertPlusFivePowerups();
  // Marks placed and not drawn yet.
  int numPowerups() const { return _numPowerups; }
  void setNumPowerups(int count) { _numPowerups = count < 0 ? 0 : count; }

  // Gives the card at that place another identity, or the other record's power-up. False: nothing changed.
  bool replaceCard(const DeckCard& subCard, int atIndex);

 private:
  std::vector<DeckCard> _cards;
  std::shared_ptr<SeededRand> _rand;
  int _numPowerups = 0;
};
