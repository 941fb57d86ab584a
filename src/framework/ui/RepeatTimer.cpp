/*
 * Drives a held press with one timer: press() arms and starts it, tick() shortens its delay after
 * the first round, and pause() stops it without disarming, so that resume() can start it again.
 */
#include "framework/ui/RepeatTimer.h"

#include "platform/core/Timer.h"
#include "platform/display/Input.h"

namespace {
constexpr double RepeatDelayMs = 500, RepeatRateMs = 100;
}

void RepeatTimer::setUp() {
  _timer = make<Timer>(RepeatDelayMs, 0, Callback<>(bind(&RepeatTimer::tick)).weak());
}

void RepeatTimer::press() {
  // A second press starts over from the long delay.
  release();
  _timer->setDelay(RepeatDelayMs);
  _timer->start();
  _armed = true;
}

void RepeatTimer::release() {
  _timer->reset();
  _armed = false;
}

bool RepeatTimer::running() const {
  return _timer->running();
}

void RepeatTimer::pause() {
  _timer->stop();
}

void RepeatTimer::resume(PointerEvent& event) {
  if (!event.buttonDown) release();  // the finger came up elsewhere
  if (_armed) _timer->start();
}

void RepeatTimer::tick() {
  if (_timer->currentCount() == 1) _timer->setDelay(RepeatRateMs);
  _onTick();
}
