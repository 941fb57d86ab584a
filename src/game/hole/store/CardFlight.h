#pragma once

#include <memory>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"

class VortElement;

// The way of a card into the store: up in a high curve, once around itself, and over onto its face.
struct CardFlight {
  static constexpr double Seconds = 0.7;

  std::shared_ptr<VortElement> picture;  // on the board's layer for effects
  Point destination;
  double endRotation = 0;
  bool hasRays = false;  // a burst of light behind the card
  Callback<> onFlipped;  // half way
  Callback<> onLanded;

  void start() const;
};
