#pragma once

#include <memory>

#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class VortEmitter;

// The frame of crystal round the screen that announces Flawless mode, and the stars that glitter in it.
class FlawlessVignette : public VortElementContainer {
 public:
  void setUp() override;

  void fadeTo(double alpha, bool isTimedHole);  // a timed hole keeps a strip at the top free
  void setPurple(bool purple);                  // for Tarvo mode
  void startStars();
  void stopStars();

 private:
  void addCorner(double signX, double signY);
  void fitFrame(bool isTimedHole);

  std::shared_ptr<VortElementContainer> _frame;
  std::shared_ptr<VortEmitter> _stars;  // while they glitter
  std::weak_ptr<GenericEaser> _fade;
  double _targetAlpha = 0;
};
