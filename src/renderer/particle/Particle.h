#pragma once

#include "renderer/particle/ColorArgb.h"

// One particle of an emitter, in the emitter's coordinates. VortEmitterConfig gives it its life. Changes
// (...Delta) are per second.
struct Particle {
  double x = 0, y = 0;
  double scale = 1, scaleDelta = 0;
  double rotation = 0, rotationDelta = 0;  // radians
  double currentTime = 0;                  // seconds lived
  double totalTime = 1;                    // life span
  ColorArgb color, colorDelta;

  // Thrown.
  double startX = 0, startY = 0;  // where the emitter stood at its birth
  double velocityX = 0, velocityY = 0;
  double radialAcceleration = 0, tangentialAcceleration = 0;
  // Circling.
  double emitRadius = 0, emitRadiusDelta = 0;
  double emitRotation = 0, emitRotationDelta = 0;
};
