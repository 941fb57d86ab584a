#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class Timer;

// Plays a film over the whole screen, one at a time. Its owner hears the position ten times a second, and is
// called back exactly once: when the film ends, is stopped or can't be played.
class VortVideo : public Object {
 public:
  using TimeUpdate = Callback<double>;  // seconds played

  // None, and nothing happens, while a film is loaded.
  static std::shared_ptr<VortVideo> playVideo(std::string fileName, const Callback<>& onComplete = nullptr,
                                              const TimeUpdate& onTimeUpdate = nullptr);
  static void stopVideo();
  static void pause();
  static void resume();
  static bool isVideoPlaying();

 private:
  void start(const std::string& fileName);
  void reportPosition();
  void complete();

  Callback<> _onComplete;
  TimeUpdate _onTimeUpdate;
  std::shared_ptr<Timer> _playTimer;
};
