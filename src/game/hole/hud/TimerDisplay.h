#pragma once

#include <cstdint>
#include <optional>

#include "platform/core/Callback.h"

class PlayBoard;
class HUDContainer;

// The clock of the hole in play; it shows nothing. It measures the seconds of play, and on a timed hole
// counts down and ends the hole. It reads real time, but only in frames of game time: a paused game stops it.
class TimerDisplay : public Object {
 public:
  static constexpr int DEFAULT_GAME_TIME = 60;
  static inline int DEBUG_GAME_TIME = -1;  // above 0: in place of the hole's own
  static inline bool Reverse = false;      // the console's switch for a display that counts up

  TimerDisplay(HUDContainer& hud, PlayBoard& board, int gameTime = DEFAULT_GAME_TIME);  // the board owns this
  void setUp() override { reset(); }

  int GAME_TIME;         // seconds, of the hole
  double GameClock = 0;  // seconds of play: not between tableaux, not in a pause
  int PauseDepth = 0;    // counts only at 0
  bool Untimed = false;  // only measures
  bool BetweenRounds = false;

  void reset();  // to the hole's full time
  void start();  // after a tableau was cleared: goes on
  void stop();
  void pause();
  void unpause();
  bool isPaused() const { return PauseDepth > 0; }
  void setBetweenRounds(bool between) { BetweenRounds = between; }

  int getSecondsRemaining() const { return static_cast<int>(_secondsRemaining); }
  void setSecondRemaining(int seconds) { _secondsRemaining = seconds; }
  void addTime(int seconds);  // counts again when the time had run out

 private:
  void onFrameUpdate();
  void countDown(double seconds);
  void timeUp();
  void endStretch();

  PlayBoard& _board;
  double _secondsRemaining = 0;
  bool _started = false;
  double _startTime = 0, _lastTime = 0;  // seconds of the running clock
  std::optional<std::int64_t> _last10SecWarningMs;

  // For the log.
  double _startDateMs = 0;  // wall clock; of the current stretch without a pause
  int _totalTime = 0;
  double _totalRealTime = 0, _totalCalTime = 0;
};
