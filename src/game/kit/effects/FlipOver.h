#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "game/kit/effects/CardElement.h"

// Turns a tableau card over, face down to face up or back. The card changes halfway, when it is seen edge-on.
class FlipOver : public Object {
 public:
  static constexpr double FLIP_TIME = 0.15;

  static void flipCard(const std::shared_ptr<CardElement>& card);

  explicit FlipOver(std::shared_ptr<CardElement> card) : _card(std::move(card)) {}
  void setUp() override;

 private:
  void onFrameUpdate(UpdateEvent& event);

  std::shared_ptr<CardElement> _card;
  double _currTime = 0;
  bool _flipped = false;
};
