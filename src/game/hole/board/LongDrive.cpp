/*
 * Counts the run of plays and turns fast play into Fire mode. cardPlayed puts the seconds saved by
 * quick plays into an accumulator; when it reaches the trigger, Fire starts, and onFrameUpdate
 * lets it run out or, outside Fire, drains the accumulator during long pauses. reset begins
 * listening to frames and stop ends it, so the two belong together.
 */
#include "game/hole/board/LongDrive.h"

#include <algorithm>

#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/TimerDisplay.h"

void LongDrive::reset() {
  _currentDrive = _longestLongDrive = 0;
  _lastCardPlayedTime = 0;
  _speedCardAccumulator = 0;
  _fireModeCount = 0;
  setFireTriggerThreshold(GameSettings::FireModeTrigger);
  HoleTime::frameListen(bind(&LongDrive::onFrameUpdate));
}

void LongDrive::stop() {
  endFireMode();
  HoleTime::stopFrameListen(bind(&LongDrive::onFrameUpdate));
}

int LongDrive::addDrive() {
  if (!_noDriving) ++_currentDrive;
  _longestLongDrive = std::max(_longestLongDrive, _currentDrive);
  return _currentDrive;
}

int LongDrive::subtractDrive() {
  // Ends at 0 and leaves the longest drive as it is.
  return _currentDrive = std::max(0, _currentDrive - 1);
}

double LongDrive::playTime() const {
  return _board.TimeKeeper->GameClock;
}

void LongDrive::setFireTriggerThreshold(double seconds) {
  constexpr double Shortest = 0.1;
  // The lower bound also keeps getFireNearness from dividing by zero.
  _firemodeTriggerSeconds = std::max(Shortest, seconds);
}

double LongDrive::getFireNearness() const {
  return std::min(1.0, _speedCardAccumulator / _firemodeTriggerSeconds);
}

// A play soon after the one before earns the time it saved.
void LongDrive::cardPlayed() {
  constexpr double FlamesFrom = 0.5;
  if (_noDriving || playTime() == 0) return;
  const double pause = playTime() - _lastCardPlayedTime;
  _lastCardPlayedTime = playTime();
  // In Fire a play saves nothing more, but the fresh time stamp can keep the mode alive past its
  // time.
  if (_fireMode) return endSoftStart();

  // With a threshold of 3 seconds, a pause of 1 adds 2; a pause of 4 adds nothing, though it still
  // moved the time stamp.
  const double saved = GameSettings::FireModeSpeedThreshold - pause;
  if (saved < 0) return;
  _speedCardAccumulator += saved;
  if (_speedCardAccumulator >= _firemodeTriggerSeconds) {
    startFireMode();
  } else if (getFireNearness() > FlamesFrom) {
    _board.startFireEmitter();
  }
}

void LongDrive::cardDrawn() {
  // A draw keeps a filling accumulator going but can't begin one.
  if (_fireMode || _speedCardAccumulator > 0) cardPlayed();
}

void LongDrive::startFireMode() {
  if (_fireMode) return;
  _fireMode = true;
  _board.setFireMode(true);
  ++_fireModeCount;
  _fireModeTimeRemaining = GameSettings::FireModeTime;
  // The countdown of Fire waits until the soft start is over: at the next play or draw, or when
  // this call comes.
  _fireModeSoftStart = true;
  HoleTime::callAfter(bind(&LongDrive::endSoftStart), std::max(0.0, GameSettings::FireModeSoftStartTime));
}

void LongDrive::endSoftStart() {
  if (!_fireModeSoftStart) return;
  HoleTime::cancelCall(bind(&LongDrive::endSoftStart));
  _fireModeSoftStart = false;
  // The pause counts from here, or the soft start itself would pass for idle time.
  _lastCardPlayedTime = playTime();
}

void LongDrive::endFireMode() {
  if (!_fireMode) return;
  _fireMode = false;
  _speedCardAccumulator = 0;
  endSoftStart();
  _board.setFireMode(false);
}

void LongDrive::onFrameUpdate(UpdateEvent& event) {
  if (_board.BetweenRounds || _board.TimeKeeper->PauseDepth > 0) return;
  const double pause = playTime() - _lastCardPlayedTime;
  if (_fireMode) {
    if (_fireModeSoftStart) return;
    _fireModeTimeRemaining -= event.UpdateIdealDelta;
    // Both must hold: the time is used up and the player has paused, so steady play prolongs Fire.
    if (_fireModeTimeRemaining <= 0 && pause >= GameSettings::FireModeContinueThreshold) endFireMode();
  } else if (_speedCardAccumulator > 0 && pause >= GameSettings::FireModeSpeedThreshold) {
    const double lost = event.UpdateIdealDelta * GameSettings::FireModeAccumDecayRate;
    _speedCardAccumulator = std::max(0.0, _speedCardAccumulator - lost);
  }
}
