#include "platform/window/FramePacer.h"

#include <algorithm>

double FramePacer::waitMs(double nowMs, double frameRate) {
  // A screen of 59.9 or 60.1 Hz is right for 60 frames; waiting as well would drop one every few seconds.
  constexpr double CloseEnough = 1.05;
  if (_refreshRate > 0 && _refreshRate <= frameRate * CloseEnough) return 0;

  const double frameMs = 1000 / std::max(frameRate, 1.0);
  if (nowMs > _nextFrameAtMs + frameMs) _nextFrameAtMs = nowMs;  // lost time isn't made up for
  const double wait = std::max(0.0, _nextFrameAtMs - nowMs);
  _nextFrameAtMs += frameMs;
  return wait;
}
