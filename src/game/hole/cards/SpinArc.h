#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "game/hole/cards/CardBoard.h"
#include "game/kit/effects/ThrowCurve.h"

class GenericEaser;
class VortEmitter;

// Throws a card, spinning, onto its discard pile or off the screen. Each entry marks the card as a discard
// and moves it to the board's layer of flying cards. A throw lives until it has landed or is stopped; one
// whose card is taken off the pile in flight lets go of it.
//
// particleTrail: an emitter that is not started yet; the throw owns it from then on.
class SpinArc : public Object {
 public:
  using Card = std::shared_ptr<CardElement>;
  using Board = std::shared_ptr<CardBoard>;
  using Trail = std::shared_ptr<VortEmitter>;

  static constexpr double PARTICLE_TRAIL_OFFSET = 65;  // behind the card
  static constexpr Point TIMER{512, -30};
  static constexpr Point MULTIPLIER{969, 50};

  // indexPos: the card's number on the pile; -1: it is taken away at the end.
  static void spinArcToDiscard(const Card& card, const Board& board, int indexPos, double discardX,
                               double discardY, bool leftDiscard = false,
                               const Trail& particleTrail = nullptr);

  // Off the screen, and gone.
  static void spinArcToTimer(const Card& card, const Board& board, const Trail& particleTrail = nullptr);
  static void spinArcRandom(const Card& card, const Board& board, const Trail& particleTrail = nullptr);
  static void arcTo(const Card& card, const Board& board, double destX, double destY,
                    const Trail& particleTrail = nullptr);
  // On a swing of its own; it can't be stopped.
  static void spinArcToMultiplier(const Card& card, const Board& board);

  // Ends the card's throw where it is. False when none was under way.
  static bool stopSpinArc(const CardElement& card);

  struct Target {
    Point place;
    int indexPos = -1;
    bool leftDiscard = false;
    bool isPile = false;  // the card takes its scale, and arrives upright
  };
  SpinArc(Card card, Board board, const Target& target, Trail particleTrail);
  void setUp() override;

 private:
  void onFrameUpdate(UpdateEvent& event);
  double rotation() const;
  void placeTrail(Point before, Point now);
  void land();
  void cleanUp();
  void stopFlying();

  Card _card;
  Board _board;
  Target _target;
  ThrowCurve _curve;
  double _startRotation;
  double _currTime = 0;
  std::weak_ptr<GenericEaser> _landing;  // the clock keeps it
  Trail _trail;
};
