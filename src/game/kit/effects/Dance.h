#pragma once

#include "game/kit/effects/BeatEffect.h"

// Rocks an object: two tilts to the left, two to the right.
class Dance : public BeatEffect {
 public:
  static constexpr double TIME_BETWEEN_DANCE = 0.1;
  static constexpr double DANCE_TIME = 0.25;  // a tilt, there and back
  static constexpr int ROTATIONS_PER_DIRECTION = 2;

  // Without an object onComplete is called at once, and there is no effect.
  static std::shared_ptr<Dance> dance(const std::shared_ptr<SceneNode>& object, int danceRot = 4,
                                      double danceTime = FOREVER, const Callback<>& onComplete = nullptr);

  Dance(const std::shared_ptr<SceneNode>& object, int danceRot, double danceTime, Callback<> onComplete);

 private:
  void showBeat(SceneNode& object, double secondsIntoBeat) override;
  void beatEnded() override;

  double _tiltDegrees;
  int _tiltsLeft = ROTATIONS_PER_DIRECTION;  // before it turns to the other side
};
