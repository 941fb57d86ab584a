#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/TimeMan.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "framework/easing/Motion.h"

// The clock of the hole in play. Its calls, listeners and motions end with the hole, where they are and
// untold:
//
//   HoleTime::callAfter(bind(&GameBoard::dealCard), 0.1);
//   HoleEaser::fadeOut(card, 0.3, bind(&Spell::done));
//   HoleTime::own(make<BezierTranslate>(card, ...));  // any other motion or effect
//
// What a hole opens and may leave open, the store's dialogs and the prompts, uses TimeMan and GenericEaser.
class HoleTime : public TimeMan {
 public:
  static void callAfter(const Callback<>& callback, double delaySeconds, int repeatCount = 1,
                        bool realtime = false) {
    TimeMan::callAfter(callback, delaySeconds, repeatCount, realtime, Lifetime::Hole);
  }
  static void callAfterNextFrame(const Callback<>& function) {
    TimeMan::callAfterNextFrame(function, Lifetime::Hole);
  }
  static void frameListen(const FrameListener& listener, bool realtime = false) {
    TimeMan::frameListen(listener, realtime, Lifetime::Hole);
  }
  static void addEventListener(std::string_view name, const Listener& listener) {
    TimeMan::addEventListener(name, listener, Lifetime::Hole);
  }

  template <class T>
  static std::shared_ptr<T> own(std::shared_ptr<T> motion) {
    if (motion) motion->setLifetime(Lifetime::Hole);
    return motion;
  }
};

// GenericEaser's motions, for the hole in play.
class HoleEaser {
 public:
  HoleEaser() = delete;

  using Target = GenericEaser::Target;
  using Ptr = GenericEaser::Ptr;
  using StepPtr = std::shared_ptr<GenericEaserStepProp>;

  static Ptr ease(const Target& target, double time, Easer easer = nullptr, Callback<> onDone = nullptr,
                  bool remove = false) {
    return HoleTime::own(GenericEaser::ease(target, time, std::move(easer), std::move(onDone), remove));
  }
  static Ptr translateTo(const Target& target, double toX, double toY, double time, Easer easer = nullptr,
                         Callback<> onDone = nullptr, bool remove = false) {
    return HoleTime::own(
        GenericEaser::translateTo(target, toX, toY, time, std::move(easer), std::move(onDone), remove));
  }
  static Ptr fadeIn(const Target& target, double time, double alpha = 1, Callback<> onDone = nullptr) {
    return HoleTime::own(GenericEaser::fadeIn(target, time, alpha, std::move(onDone)));
  }
  static Ptr fadeOut(const Target& target, double time, Callback<> onDone = nullptr, bool remove = false) {
    return HoleTime::own(GenericEaser::fadeOut(target, time, std::move(onDone), remove));
  }
  static Ptr scaleTo(const Target& target, double toScaleX, double toScaleY, double time,
                     Easer easer = nullptr, Callback<> onDone = nullptr, bool remove = false) {
    return HoleTime::own(
        GenericEaser::scaleTo(target, toScaleX, toScaleY, time, std::move(easer), std::move(onDone), remove));
  }
  static Ptr rotateTo(const Target& target, double toRotation, double time, Easer easer = nullptr,
                      Callback<> onDone = nullptr, bool remove = false) {
    return HoleTime::own(
        GenericEaser::rotateTo(target, toRotation, time, std::move(easer), std::move(onDone), remove));
  }
  static StepPtr stepProp(const Target& target, std::string_view prop, std::vector<double> stepVals,
                          std::vector<double> stepTimes, Easer easer = nullptr, Callback<> onDone = nullptr) {
    return HoleTime::own(GenericEaser::stepProp(target, prop, std::move(stepVals), std::move(stepTimes),
                                                std::move(easer), std::move(onDone)));
  }
  static StepPtr scaleBounce(const Target& target, double toScale = 1.1, double time = 0.4,
                             Callback<> onDone = nullptr) {
    return HoleTime::own(GenericEaser::scaleBounce(target, toScale, time, std::move(onDone)));
  }
};

// A Motion whose own tweens are the hole's.
class HoleMotion : public Motion {
 public:
  HoleMotion() : Motion(TimeMan::Lifetime::Hole) {}
  using Motion::operator=;
};
