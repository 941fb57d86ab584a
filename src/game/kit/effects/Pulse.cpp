/*
 * Swells an object's two scales to a given size and back in waves of 0.15 s. The entry ends a
 * running pulse of the object before it builds the new one, and showBeat sets the scales from the
 * time within the beat.
 */
#include "game/kit/effects/Pulse.h"

#include <cmath>

std::shared_ptr<Pulse> Pulse::pulse(const std::shared_ptr<SceneNode>& object, double pulseScale,
                                    double pulseTime, double maxTimeBetweenPulse, int numPulsePerBeat,
                                    const Callback<>& onComplete) {
  if (!object) {
    onComplete();
    return nullptr;
  }
  // Must come before the new effect is built, or that would save a swollen scale as its start.
  endRunning(typeid(Pulse), *object);
  return make<Pulse>(object, pulseScale, pulseTime, maxTimeBetweenPulse, numPulsePerBeat, onComplete);
}

Pulse::Pulse(const std::shared_ptr<SceneNode>& object, double pulseScale, double pulseTime,
             double maxTimeBetweenPulse, int numPulsePerBeat, Callback<> onComplete)
    : BeatEffect(object, {"scaleX", "scaleY"}, pulseTime, std::move(onComplete),
                 TimePerPulse * numPulsePerBeat, maxTimeBetweenPulse),
      _pulseScale(pulseScale) {}

void Pulse::showBeat(SceneNode& object, double secondsIntoBeat) {
  // Half a sine per pulse: 0.075 s into it the wave is 1, and a scale of 1 with _pulseScale 1.2
  // stands at 1.2.
  const double wave = std::sin(M_PI * std::fmod(secondsIntoBeat, TimePerPulse) / TimePerPulse);
  for (const std::size_t scale : {0, 1})
    setFromStart(object, scale, (_pulseScale - startValue(scale)) * wave);
}
