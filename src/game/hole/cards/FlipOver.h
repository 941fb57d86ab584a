#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "game/hole/cards/CardElement.h"

// Turns a tableau card over, face down to face up or back. The card changes halfway, when it is seen edge-on.
class FlipOver : public Object {
 public:
  static constexpr double FLIP_TIME = 0.15;

  static void flipCard(const std::shared_ptr<CardElement>& card);
  // The same motion for a card that stays on its side: it comes round with a new picture.
  static void reveal(const std::shared_ptr<CardElement>& card);
  static void finish(const CardElement& card);  // its turn, at once, if one is under way

  explicit FlipOver(std::shared_ptr<CardElement> card, bool changesSide = true)
      : _card(std::move(card)), _changesSide(changesSide) {}
  void setUp() override;

 private:
  void onFrameUpdate(UpdateEvent& event);
  void advance(double seconds);

  std::shared_ptr<CardElement> _card;
  const bool _changesSide;
  double _currTime = 0;
  bool _flipped = false;
};
