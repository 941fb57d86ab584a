#pragma once

#include "game/hole/board/GameCard.h"
#include "platform/data/Value.h"

class GameBoard;

// What makes draws kind: now and then the draw pile gives a card that helps. The first draw of a hole always
// does; after that the chance grows with each draw that didn't. Under the 52-card rules the pile is a real
// deck, and cards come as they lie.
//
//   const GameCard::Ptr card = magicDeal.takeCard();
class MagicDeal {
 public:
  explicit MagicDeal(GameBoard& board);  // owns this

  GameCard::Ptr takeCard();  // off a pile that isn't empty

  void cardPlayed() { _numConsecutiveUnplayableCardsDrawn = 0; }
  // For so many draws the chance is that of a player who has bought cards.
  void guarantee(int draws) { _guaranteedPlayableLeft = draws; }

 private:
  bool isDrawForced();
  GameCard::Ptr drawUsefulCard();
  GameCard::Ptr pickUsefulCard();
  GameCard::Ptr makeUsefulCard();
  GameCard::Ptr drawWithoutRepeat();

  GameBoard& _board;
  ValueList _magicDealProbs;  // by the draws since the last play
  int _numConsecutiveUnplayableCardsDrawn = 0;
  int _guaranteedPlayableLeft = 0;
  bool _hasDrawnFirstCard = false;
};
