#pragma once

#include "game/hole/powerups/Critter.h"
#include "platform/core/Geometry.h"

// The card, now a horseshoe, bounces from one open card to the next and takes each that it lands on. With
// luck the last one becomes a Lucky Bounce card itself.
class LuckyBounce : public Critter {
 public:
  using Critter::Critter;
  void go() override;

 private:
  static int drawStickyCount();
  void translateToRandomBoardCard();
  void translateOffScreen();
  void flyTo(Point end);
  void update(double seconds) override;
  void move();
  bool isOutOfBounds() const;
  Card cardBelow() const;
  void hitCard(const Card& card);
  void stop();

  int _remainingBounces = 0;
  int _stickyCardCount = 0;             // above 0: the last card that is hit stays, as a critter card
  bool _travellingToBoardCard = false;  // false: there was no card to start with
  bool _hitDetectActive = false;

  // The flight under way.
  Point _start, _velocity;  // units a millisecond
  int _timePassedMs = 0, _flyDurationMs = 600;
  double _rotationAmount = 0;  // degrees, over the whole flight
  double _rotationDirection = 1;
};
