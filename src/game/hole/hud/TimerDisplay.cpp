/*
 * Measures play in real seconds, frame by frame. Once start listens for frames, onFrameUpdate adds
 * the time since the last one to GameClock and, on a timed hole, hands it to countDown; at zero,
 * timeUp stops the listening and ends the hole on the board. Pauses nest, and neither a pause nor
 * the gap between rounds is counted. The wall-clock sums only serve the log.
 */
#include "game/hole/hud/TimerDisplay.h"

#include <cmath>
#include <string>

#include "framework/Console.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/kit/assets/SoundEffects.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {
double now() {
  return Platform::the().clock->runTimeMs() / 1000.0;
}
double wallClockMs() {
  return Platform::the().clock->wallClockMs();
}
}  // namespace

TimerDisplay::TimerDisplay(HUDContainer& /*hud*/, PlayBoard& board, int gameTime)
    : GAME_TIME(gameTime), _board(board) {}

void TimerDisplay::reset() {
  _totalRealTime = _totalCalTime = 0;
  _startTime = _lastTime = now();
  _startDateMs = wallClockMs();
  _secondsRemaining = _totalTime = GAME_TIME;
}

void TimerDisplay::start() {
  // setBetweenRounds leaves the frame listener alone, so clearing the flag is enough to go on with
  // the time that remained.
  if (BetweenRounds) {
    BetweenRounds = false;
    return;
  }
  _started = true;
  _startTime = _lastTime = now();
  _startDateMs = wallClockMs();
  HoleTime::frameListen(bind(&TimerDisplay::onFrameUpdate));
}

void TimerDisplay::stop() {
  _started = false;
  _totalRealTime = now() - _startTime;
  endStretch();
  HoleTime::stopFrameListen(bind(&TimerDisplay::onFrameUpdate));
}

void TimerDisplay::endStretch() {
  _totalCalTime += (wallClockMs() - _startDateMs) / 1000;
}

void TimerDisplay::pause() {
  if (++PauseDepth == 1 && _started) endStretch();
}

void TimerDisplay::unpause() {
  if (PauseDepth == 0 || --PauseDepth > 0) return;
  _startDateMs = wallClockMs();
  _lastTime = now();
}

void TimerDisplay::addTime(int seconds) {
  // timeUp may have taken the frame listener away, so it is put back, with a fresh _lastTime or
  // the idle seconds would be counted at once.
  if (_secondsRemaining <= 0) {
    _lastTime = now();
    HoleTime::frameListen(bind(&TimerDisplay::onFrameUpdate));
  }
  _totalTime += seconds;
  _secondsRemaining += seconds;
}

void TimerDisplay::onFrameUpdate() {
  const double time = now(), passed = time - _lastTime;
  // Moved on even in a pause, which keeps the paused seconds out of the next frame's share.
  _lastTime = time;
  if (BetweenRounds || isPaused()) return;
  GameClock += passed;
  if (Untimed) return;
  countDown(passed);
  // A mega power-up plays to its end first.
  if (_secondsRemaining <= 0 && !MegaPowerup::isCurrentlyActive()) timeUp();
}

void TimerDisplay::countDown(double seconds) {
  constexpr double Warning = 10, Countdown = 5;
  constexpr int WarningPauseMs = 5000;
  const double before = _secondsRemaining, after = before - seconds;
  _secondsRemaining = std::max(after, 0.0);

  if (before > Warning && after <= Warning) {
    const std::int64_t nowMs = Platform::the().clock->runTimeMs();
    // Added time can bring the clock back over 10; the warning is then not repeated within 5 s of
    // the last one.
    if (!_last10SecWarningMs || nowMs - *_last10SecWarningMs > WarningPauseMs) {
      SoundEffects::play(SoundEffects::TenSeconds);
      _last10SecWarningMs = nowMs;
    }
  }
  if (before > 0 && after <= 0) {
    // Crossing zero plays the last sound alone. Before that a beep marks each whole second: from
    // 4.01 to 3.99 the floor drops from 4 to 3.
    SoundEffects::play(SoundEffects::TimedCountdownLast);
  } else if (after > 0 && after <= Countdown && std::floor(after) < std::floor(before)) {
    SoundEffects::play(SoundEffects::TimedCountdown);
  }
}

void TimerDisplay::timeUp() {
  _totalRealTime = now() - _startTime;
  endStretch();
  Console::info("Game Time / Real Time / Calendar Time: " + std::to_string(_totalTime) + "/" +
                std::to_string(_totalRealTime) + "/" + std::to_string(_totalCalTime));
  HoleTime::stopFrameListen(bind(&TimerDisplay::onFrameUpdate));
  _board.gameOver();
}
