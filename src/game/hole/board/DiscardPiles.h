#pragma once

#include <memory>
#include <optional>

#include "game/hole/board/DeckCard.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/CardBoard.h"

class GameBoard;
class VortEmitter;

// The discard piles: one, and in double deal a second, the "left" one. Plays are judged against a card from
// the moment it is put there. It shows when its flight has landed, unless a newer one has.
//
//   const int index = discards.setDiscard(card);
//   discards.setVisibleDiscard(card, index);   // at the end of its flight
class DiscardPiles {
 public:
  // The board owns this, which keeps what everybody sees of the piles.
  DiscardPiles(GameBoard& board, CardBoard::DiscardView& view)
      : _board(board), _first(view.first), _left(view.left), _played(view.played), _isDouble(view.isDouble) {}
  void setUp();  // once there are layers
  void cleanup();

  const int& numDiscarded() const { return _numDiscarded; }
  double x(bool leftDiscard) const;

  int setDiscard(const GameCard::Ptr& card, bool leftDiscard = false);  // its index on the pile
  bool setVisibleDiscard(const GameCard::Ptr& card, int indexPos, bool leftDiscard, bool doubleInit);
  GameCard::Ptr getNextPlayedCard(bool leftDraw) const;  // the one under a pile's open card

  void openLeft();
  void closeLeft();

  // A card that is taken off leaves its pile to the one before it, which the second call shows.
  void remove(const GameCard::Ptr& card) { std::erase(_played, card); }
  void uncoverPrevious(bool leftDiscard);
  GameCard::Ptr knockOff();               // the newest; none without one
  std::optional<DeckCard> takeOldCard();  // any but the three newest; none without one

  GameCard::List takeVisible();  // for a closing motion
  void hidePlayedCards(bool animate);
  void drop();  // they slide away below the screen
  void forgetPlayed() { _played.clear(); }

 private:
  using Pile = CardBoard::DiscardView::Pile;
  Pile& pile(bool leftDiscard) { return leftDiscard ? _left : _first; }
  void showWildCard(const GameCard& card);

  GameBoard& _board;
  Pile &_first, &_left;
  GameCard::List& _played;
  bool& _isDouble;
  int _numDiscarded = 0;
  std::shared_ptr<VortEmitter> _darezosWildParticles;
};
