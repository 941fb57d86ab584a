#pragma once

#include "game/kit/effects/BeatEffect.h"

// Lets an object swell a few times in a row, rest, and swell again.
class Pulse : public BeatEffect {
 public:
  static constexpr double DEFAULT_TIME_BETWEEN_PULSE = 0.3;
  static constexpr double TimePerPulse = 0.15;

  // pulseScale: reached at the top, whatever the object's own scale. Without an object onComplete is called
  // at once, and there is no effect.
  static std::shared_ptr<Pulse> pulse(const std::shared_ptr<SceneNode>& object, double pulseScale = 1.2,
                                      double pulseTime = FOREVER,
                                      double maxTimeBetweenPulse = DEFAULT_TIME_BETWEEN_PULSE,
                                      int numPulsePerBeat = 2, const Callback<>& onComplete = nullptr);

  Pulse(const std::shared_ptr<SceneNode>& object, double pulseScale, double pulseTime,
        double maxTimeBetweenPulse, int numPulsePerBeat, Callback<> onComplete);

 private:
  void showBeat(SceneNode& object, double secondsIntoBeat) override;

  double _pulseScale;
};
