/*
 * Gives BeatEffect the shape of a tilt and changes sides between beats.
 */
#include "game/kit/effects/Dance.h"

#include <cmath>

std::shared_ptr<Dance> Dance::dance(const std::shared_ptr<SceneNode>& object, int danceRot, double danceTime,
                                    const Callback<>& onComplete) {
  if (!object) {
    onComplete();
    return nullptr;
  }
  endRunning(typeid(Dance), *object);
  return make<Dance>(object, danceRot, danceTime, onComplete);
}

Dance::Dance(const std::shared_ptr<SceneNode>& object, int danceRot, double danceTime, Callback<> onComplete)
    : BeatEffect(object, {"rotation"}, danceTime, std::move(onComplete), DANCE_TIME, TIME_BETWEEN_DANCE),
      _tiltDegrees(-danceRot) {}

void Dance::showBeat(SceneNode& object, double secondsIntoBeat) {
  // Half a sine wave: 0 at the start, the full tilt after 0.125 seconds and 0 again at 0.25.
  setFromStart(object, 0, _tiltDegrees * std::sin(M_PI * secondsIntoBeat / DANCE_TIME));
}

// With a danceRot of 4 the tilts run -4, -4, 4, 4, then from the beginning.
void Dance::beatEnded() {
  if (--_tiltsLeft > 0) return;
  _tiltDegrees = -_tiltDegrees;
  _tiltsLeft = ROTATIONS_PER_DIRECTION;
}
