#pragma once

#include <memory>
#include <string_view>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

class Display;
class TextField;

// The one clock of the game, driven once per displayed frame. Ideal time (game time) grows by exactly one
// ideal frame and stands still in a pause; real time goes on. Callbacks and listeners are known by their
// identity: scheduling one again replaces it. Registrations hold their objects alive.
//
// All of it lives as long as the program, but for what a hole has started: that ends with the hole, untold.
// The hole's own features register through `HoleTime`, and nobody else names a lifetime.
class TimeMan {
 public:
  enum class Lifetime { Program, Hole };
  using FrameListener = Callback<UpdateEvent&>;

  TimeMan() = delete;

  static int IdealFPS;      // 0 until set
  static double FrameTime;  // seconds, 1 / IdealFPS
  static double RealFPS;    // of the last measured frame
  static std::shared_ptr<TextField> FPSDisplay;

  static void init(const Display& display);
  static void setFrameRate(int framesPerSecond);
  static void frameUpdate();

  // repeatCount 1: once; 0: until cancelled. A negative delay only cancels.
  static void callAfter(const Callback<>& callback, double delaySeconds, int repeatCount = 1,
                        bool realtime = false, Lifetime lifetime = Lifetime::Program);
  static void cancelCall(const Callback<>& callback, bool realtime = false);

  // At the start of the third frame update from now, also while paused.
  static void callAfterNextFrame(const Callback<>& function, Lifetime lifetime = Lifetime::Program);
  // Two frames after the next `unpause`.
  static void callOnResume(const Callback<>& function);
  static void removeCallOnResume(const Callback<>& function);

  // Every frame; the realtime set goes on in a pause. A listener that throws is dropped.
  static void frameListen(const FrameListener& listener, bool realtime = false,
                          Lifetime lifetime = Lifetime::Program);
  static void stopFrameListen(const FrameListener& listener, bool realtime = false);

  static void pause();
  static void unpause();  // ends any number of pauses
  static bool isPaused();
  static double getCurrTime();  // ideal seconds

  // The end of a hole: of its calls, then of its listeners.
  static void clearAllCalls();  // then tells "clear"
  static void clearAllListeners();

  // "clear"; and UpdateEvent::UPDATE and REAL_UPDATE, for what has to move before any frame listener of the
  // same clock looks at it. A listener that throws goes on being called.
  static void addEventListener(std::string_view name, const Listener& listener,
                               Lifetime lifetime = Lifetime::Program);
  static void removeEventListener(std::string_view name, const Listener& listener);

  // For tests of leaks: what is registered now, of either lifetime. Named listeners count, next-frame calls
  // don't.
  static int pendingCallCount();
  static int frameListenerCount();
};
