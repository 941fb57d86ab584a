#pragma once

#include <memory>
#include <utility>

#include "framework/easing/GenericEaser.h"

// The one tween that moves something at a time. It does not keep the tween, and so nothing that it calls.
//
//   _slide.halt();
//   _slide = GenericEaser::translateTo(sign, 0, 100, 0.2);
class Motion {
 public:
  Motion() = default;
  explicit Motion(TimeMan::Lifetime lifetime) : _lifetime(lifetime) {}  // of the tweens that it makes itself

  Motion& operator=(const GenericEaser::Ptr& tween) {
    _tween = tween;
    return *this;
  }

  bool isRunning() const { return !_tween.expired(); }

  // Leaves everything where it is, without the completion.
  void halt() {
    if (const auto tween = std::exchange(_tween, {}).lock()) tween->terminate();
  }
  // Jumps to the end, with the completion.
  void finish() {
    if (const auto tween = std::exchange(_tween, {}).lock()) tween->stop();
  }

  // Halts, then eases one property from where it stands. One that is there already completes at once.
  void moveTo(const GenericEaser::Target& target, std::string_view property, double value, double seconds,
              Easer easer = nullptr, const Callback<>& onDone = nullptr) {
    halt();
    const double now = target->property(property).value_or(value);
    if (now == value) return onDone();
    const auto tween = GenericEaser::ease(target, seconds, std::move(easer), onDone);
    tween->setLifetime(_lifetime);
    _tween = tween->addProp(property, now, value);
  }

 private:
  TimeMan::Lifetime _lifetime = TimeMan::Lifetime::Program;
  std::weak_ptr<GenericEaser> _tween;
};
