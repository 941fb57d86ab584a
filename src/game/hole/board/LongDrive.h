#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

class PlayBoard;

// The run of cards played without a draw, which raises the points of each, and Fire mode, which fast play
// starts. Times are those of the hole's clock.
class LongDrive : public Object {
 public:
  explicit LongDrive(PlayBoard& board) : _board(board) {}  // owns this
  void setUp() override { reset(); }

  void reset();
  void stop();

  int addDrive();
  int subtractDrive();
  void resetDrive() { _currentDrive = 0; }
  int getCurrentDrive() const { return _currentDrive; }
  int getLongestDrive() const { return _longestLongDrive; }
  void setLongestDrive(int drive) { _longestLongDrive = drive; }

  void cardPlayed();
  void cardDrawn();

  void startFireMode();
  void endFireMode();
  bool isFireModeActive() const { return _fireMode; }
  int getFireModeCount() const { return _fireModeCount; }
  void setFireTriggerThreshold(double seconds);
  double getFireNearness() const;  // 0 to 1

  bool enabled() const { return !_noDriving; }
  void setEnabled(bool enabled) { _noDriving = !enabled; }

 private:
  void onFrameUpdate(UpdateEvent& event);
  void endSoftStart();
  double playTime() const;

  PlayBoard& _board;
  int _currentDrive = 0;
  int _longestLongDrive = 0;
  bool _fireMode = false;
  bool _fireModeSoftStart = false;
  double _fireModeTimeRemaining = 0;
  double _firemodeTriggerSeconds = 0;
  int _fireModeCount = 0;
  double _lastCardPlayedTime = 0;
  double _speedCardAccumulator = 0;  // seconds saved by fast plays
  bool _noDriving = false;
};
