#pragma once

#include "game/kit/effects/EffectBase.h"

// Shakes an object to and fro in one direction, for a moment.
class Shake : public EffectBase {
 public:
  static constexpr double HALF_WAVE_TIME = 0.025;

  static std::shared_ptr<Shake> shake(const std::shared_ptr<SceneNode>& object, double shakeAngleRadians = 0,
                                      int shakeDist = 4, double shakeTime = 0.1);

  Shake(const std::shared_ptr<SceneNode>& object, double shakeAngleRadians, int shakeDist, double shakeTime);

 private:
  void animate(SceneNode& object, double seconds) override;

  double _shakeX, _shakeY;  // units
  int _numShakes;           // half waves
};
