#pragma once

#include <cstdint>
#include <memory>

#include "renderer/elements/VortElementContainer.h"

// Points that rise above a card and fade. They take themselves away.
class FloatingScore : public Object {
 public:
  static constexpr int FLOATING_SCORE_CLEAR_CARD = 1;
  static constexpr int FLOATING_SCORE_CLEAR_STACK = 2;
  static constexpr int X_MARGIN = 5;  // units kept from both sides of the screen

  // x and y: the middle of the number, in the parent's coordinates.
  static void add(int score, int scoreType, VortElementContainer& parent, double x, double y);

  struct Timing {
    double wait, fadeIn, rise, fadeOut;  // seconds; units for `rise`
  };
  FloatingScore(std::shared_ptr<VortElementContainer> floatie, const Timing& timing)
      : _floatie(std::move(floatie)), _timing(timing) {}
  void setUp() override;

 private:
  void fadeIn();
  void rise();
  void fadeOut();

  std::shared_ptr<VortElementContainer> _floatie;
  const Timing& _timing;
};
