#pragma once

#include "game/kit/effects/EffectBase.h"

// Lets an object jump about its place, a short random time apart.
class Buzz : public EffectBase {
 public:
  static constexpr double DEFAULT_TIME_BETWEEN_BUZZ = 0.3;

  // Without an object onComplete is called at once, and there is no effect.
  static std::shared_ptr<Buzz> buzz(const std::shared_ptr<SceneNode>& object, int buzzDist = 4,
                                    double buzzTime = FOREVER,
                                    double maxTimeBetweenBuzz = DEFAULT_TIME_BETWEEN_BUZZ,
                                    const Callback<>& onComplete = nullptr);

  Buzz(const std::shared_ptr<SceneNode>& object, int buzzDist, double buzzTime, double maxTimeBetweenBuzz,
       Callback<> onComplete);

 private:
  void animate(SceneNode& object, double seconds) override;
  double nextWait() const;  // half the longest, or more

  int _distance;
  double _maxWaitSeconds;
  double _waitLeftSeconds;
};
