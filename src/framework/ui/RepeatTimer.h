#pragma once

#include <memory>

#include "platform/core/Callback.h"

class PointerEvent;
class Timer;

// Repeats what a press does while the finger stays down: for the first time after half a second, then ten
// times a second. It rests while the pointer is elsewhere.
class RepeatTimer : public Object {
 public:
  explicit RepeatTimer(Callback<> onTick) : _onTick(std::move(onTick)) {}
  void setUp() override;

  void press();
  void release();
  bool running() const;

  // For the owner's "rollOut" and "rollOver".
  void pause();
  void resume(PointerEvent& event);

 private:
  void tick();

  Callback<> _onTick;
  std::shared_ptr<Timer> _timer;
  bool _armed = false;
};
