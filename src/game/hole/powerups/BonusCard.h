#pragma once

#include <memory>
#include <vector>

#include "framework/SeededRand.h"
#include "game/hole/board/DeckCard.h"
#include "platform/data/Value.h"

// Critter cards: their places in a tableau, and what each does when it is played.
class BonusCard {
 public:
  BonusCard() = delete;
  using CardList = std::vector<std::shared_ptr<GameCard>>;

  static void init() {}

  // Turns some cards of a tableau into critter cards and answers what they were. round: the tableau's place
  // in the hole, from 0. premiums: the kinds that may come; none: no critter cards.
  static std::vector<DeckCard> addBonusCards(const CardList& cardsToDeal, bool forChallenge, int round,
                                             SeededRand& rand, const ValueList* premiums);

  // The card has left the tableau.
  static void playBonusCard(const std::shared_ptr<GameCard>& card);

 private:
  static CardList makeValidListForBonus(const CardList& cards);
  static const ValueList& countTable(int round);
};
