/*
 * Counts down a random wait, then puts the object at a random offset from its starting place and
 * draws the next wait.
 */
#include "game/kit/effects/Buzz.h"

#include "framework/Util.h"

std::shared_ptr<Buzz> Buzz::buzz(const std::shared_ptr<SceneNode>& object, int buzzDist, double buzzTime,
                                 double maxTimeBetweenBuzz, const Callback<>& onComplete) {
  if (!object) {
    onComplete();
    return nullptr;
  }
  // Two of them would fight over the same x and y.
  endRunning(typeid(Buzz), *object);
  return make<Buzz>(object, buzzDist, buzzTime, maxTimeBetweenBuzz, onComplete);
}

// nextWait reads _maxWaitSeconds, so that field must stay declared before _waitLeftSeconds.
Buzz::Buzz(const std::shared_ptr<SceneNode>& object, int buzzDist, double buzzTime, double maxTimeBetweenBuzz,
           Callback<> onComplete)
    : EffectBase(object, {"x", "y"}, buzzTime, std::move(onComplete)),
      _distance(buzzDist),
      _maxWaitSeconds(maxTimeBetweenBuzz),
      _waitLeftSeconds(nextWait()) {}

void Buzz::animate(SceneNode& object, double seconds) {
  _waitLeftSeconds -= seconds;
  if (_waitLeftSeconds > 0) return;
  // Measured from the start, not the current place, so the jumps don't add up.
  for (const std::size_t axis : {0, 1}) setFromStart(object, axis, Util::randSpread(_distance));
  _waitLeftSeconds = nextWait();
}

double Buzz::nextWait() const {
  // 0.15 to 0.3 seconds for the default of 0.3.
  return Util::randRange(_maxWaitSeconds / 2, _maxWaitSeconds);
}
