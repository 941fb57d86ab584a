#pragma once

#include "game/hole/board/GameCard.h"

class GameBoard;

// Chooses moves as an attentive player does, who sees what lies face up and thinks a few cards ahead. Uses no
// power-ups.
//
//   AutoPlayer player(board);
//   while (const auto card = player.chooseMove()) { board.cardClicked(card); ... }
class AutoPlayer {
 public:
  explicit AutoPlayer(GameBoard& board, int cardsAhead = 3) : _board(board), _cardsAhead(cardsAhead) {}

  // A card of the tableau, or the draw pile. None when nothing is left to do.
  GameCard::Ptr chooseMove();
  // The best of some open cards to play; none when none plays.
  GameCard::Ptr bestOf(const GameCard::List& cards);

 private:
  // What playing on from here brings, in cards played and uncovered.
  int worthOf(const GameCard::Ptr& card, int cardsAhead);

  GameBoard& _board;
  int _cardsAhead;
  GameCard::List _cards;
};
