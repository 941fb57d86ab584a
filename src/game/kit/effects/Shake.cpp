/*
 * Swings an object about its place along one angle, in a whole number of half waves. A running
 * shake of the object is ended first, so the new one saves the true place.
 */
#include "game/kit/effects/Shake.h"

#include <cmath>

std::shared_ptr<Shake> Shake::shake(const std::shared_ptr<SceneNode>& object, double shakeAngleRadians,
                                    int shakeDist, double shakeTime) {
  endRunning(typeid(Shake), *object);
  return make<Shake>(object, shakeAngleRadians, shakeDist, shakeTime);
}

Shake::Shake(const std::shared_ptr<SceneNode>& object, double shakeAngleRadians, int shakeDist,
             double shakeTime)
    : EffectBase(object, {"x", "y"}, shakeTime),
      _shakeX(shakeDist * std::cos(shakeAngleRadians)),
      _shakeY(shakeDist * std::sin(shakeAngleRadians)),
      _numShakes(static_cast<int>(shakeTime / HALF_WAVE_TIME)) {}

void Shake::animate(SceneNode& object, double) {
  const double wave = std::sin(M_PI * elapsedSeconds() * _numShakes / Time);
  setFromStart(object, 0, _shakeX * wave);
  setFromStart(object, 1, _shakeY * wave);
}
