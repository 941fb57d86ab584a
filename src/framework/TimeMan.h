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
// The board's clean-up at the end of a hole drops every call and listener of lifetime Hole. What belongs to
// the program (sign-in, downloads, a press under way) registers with lifetime Program.
class TimeMan {
 public:
  enum class Lifetime { Hole, Program };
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
                        bool realtime = false, Lifetime lifetime = Lifetime::Hole);
  static void cancelCall(const Callback<>& callback, bool realtime = false);

  // At the start of the third frame update from now, also while paused.
  static void callAfterNextFrame(const Callback<>& function);
  // Two frames after the next `unpause`.
  static void callOnResume(const Callback<>& function);
  static void removeCallOnResume(const Callback<>& function);

  // Every frame; the realtime set goes on in a pause.
  static void frameListen(const FrameListener& listener, bool realtime = false,
                          Lifetime lifetime = Lifetime::Hole);
  static void stopFrameListen(const FrameListener& listener, bool realtime = false);

  static void pause();
  static void unpause();  // ends any number of pauses
  static bool isPaused();
  static double getCurrTime();  // ideal seconds

  static void clearAllCalls();      // then tells "clear"
  static void clearAllListeners();  // named ones too

  // UpdateEvent::UPDATE, UpdateEvent::REAL_UPDATE and "clear".
  static void addEventListener(std::string_view name, const Listener& listener);
  static void removeEventListener(std::string_view name, const Listener& listener);

  // For tests of leaks: what is registered now, of either lifetime.
  static int pendingCallCount();
  static int frameListenerCount();
};
