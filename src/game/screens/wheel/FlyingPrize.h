#pragma once

#include <memory>

#include "renderer/elements/VortImage.h"

class UpdateEvent;

// A tee or a card that is flung out of the prize wheel and falls off the screen. It flies from where it is
// put, and leaves its parent by itself.
class FlyingPrize : public VortImage {
 public:
  FlyingPrize(std::shared_ptr<VortTexture> texture, Point from);
  void setUp() override;

 private:
  void fly(UpdateEvent& event);

  Point _from;
  Point _speed;      // units a second
  double _spin = 0;  // degrees a second
};
