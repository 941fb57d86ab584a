#pragma once

#include <memory>
#include <string_view>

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
using HoleEaser = EaserStarts<TimeMan::Lifetime::Hole>;

// A Motion whose own tweens are the hole's.
class HoleMotion : public Motion {
 public:
  HoleMotion() : Motion(TimeMan::Lifetime::Hole) {}
  using Motion::operator=;
};
