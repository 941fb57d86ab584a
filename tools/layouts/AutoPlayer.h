#pragma once

#include "game/hole/board/GameCard.h"

class GameBoard;

// Chooses moves as an attentive player does, who sees what lies face up and thinks a few cards ahead. Keeps
// critter cards for when nothing else plays, goes for water and crabgrass, puts rough off. Uses no power-ups.
//
//   if (const auto card = AutoPlayer(board).chooseMove()) board.cardClicked(card);
class AutoPlayer {
 public:
  explicit AutoPlayer(const GameBoard& board, int cardsAhead = 3);

  // A card of the tableau, or the draw pile. None when nothing is left to do, or while watching.
  GameCard::Ptr chooseMove() const;
  // The board is about to change by itself: a critter is at work, say.
  bool isWatching() const;
  GameCard::List playableCards() const;
  GameCard::Ptr bestOf(const GameCard::List& playable) const;  // none of none

 private:
  // What playing on from here brings, in cards played and uncovered.
  int worthOf(const GameCard::Ptr& card, int cardsAhead) const;

  const GameBoard& _board;
  const int _cardsAhead;
  const GameCard::List _cards;
};
