#pragma once

#include <vector>

#include "framework/Gate.h"
#include "game/hole/board/GameCard.h"

class GameBoard;

// The last move, as long as a mulligan can take it back: a draw, or the play of a plain card.
class LastMove {
 public:
  // The board owns this, which keeps its last card.
  LastMove(GameBoard& board, GameCard::Ptr& lastCard) : _board(board), _lastCard(lastCard) {}

  // A card that is about to leave the tableau, or the draw button after a draw. None: there is no way back.
  void setLastCard(const GameCard::Ptr& card);
  void setDealtLeft(bool dealtLeft) { _dealtLeft = dealtLeft; }  // the draw gave the second pile a card

  bool canMulliganLastCard() const;
  void mulliganLastCard();
  void cardReturned();  // one of a draw has landed on the draw pile

 private:
  void mulliganDraw();
  void returnDrawnCard(bool leftDiscard);
  void mulliganPlay();
  void flyBackToTableau(const GameCard::Ptr& card, const GameCard::Ptr& played) const;

  GameBoard& _board;
  GameCard::Ptr& _lastCard;
  GameCard::Ptr _lastCardClone;  // the copy knows where the card lay and what it covered
  bool _dealtLeft = false;
  std::vector<Gate::Hold> _returningCards;  // on the draw pile, while they fly
};
