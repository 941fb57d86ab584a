#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "game/hole/cards/CardBoard.h"

class BezierTranslate;

// Flips a drawn card from the draw pile onto its discard pile, or a discard back onto the draw pile. A
// stand-in flies the first half, with the side that was up; the card itself takes over when it is seen
// edge-on.
class FlipToDiscard : public Object {
 public:
  using Card = std::shared_ptr<CardElement>;
  using Board = std::shared_ptr<CardBoard>;

  static constexpr double FLIP_TIME = 0.3;
  static constexpr double REVERSE_FLIP_TIME = 0.4;  // from the main pile; the second pile's card lands first

  // doubleInit: the first card of the second pile, which fades in above its spot.
  static void flipCardToDiscard(const Card& card, const Board& board, int indexPos, double drawX,
                                double discardX, bool leftDiscard = false, bool doubleInit = false);
  static void flipCardToDraw(const Card& card, const Board& board, int indexPos, double drawX,
                             double discardX, bool leftDiscard = false);

  enum class Way { ToDiscard, AppearAsSecondPile, ToDraw };
  struct Flight {
    Way way;
    double fromX, toX;
    int indexPos;
    bool leftDiscard = false;
  };
  FlipToDiscard(Card card, Board board, const Flight& flight);
  void setUp() override;

 private:
  void fly(Point start);
  void onFrameUpdate(UpdateEvent& event);
  void takeOver();
  void arrived();

  Card _card;
  Card _shown;  // the stand-in, then the card
  Board _board;
  Flight _flight;
  double _duration;
  double _currTime = 0;
  double _startScale;
  std::weak_ptr<BezierTranslate> _path;  // the clock keeps it
};
