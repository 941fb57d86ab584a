#pragma once

#include <memory>
#include <optional>

#include "framework/Gate.h"
#include "game/hole/board/HoleOutcome.h"
#include "platform/core/Callback.h"

// The player's way on from a hole that is over, until a hole starts or the map stands. One object leads it,
// past whatever comes up: the heart that pays for a replay, the prompt about notifications, the dialog for
// more lives, the login sign. Meanwhile the gate `ways` is shut, so that links wait.
//
//   WayOn::begin(outcome, WayOn::Goal::NextHole);   // at the tap that leaves the score panel
//   WayOn::goOn();                                  // when the panel has gone
class WayOn : public Object {
 public:
  enum class Goal { Map, NextHole, Replay };

  static void begin(const HoleOutcome& outcome, Goal goal);
  static void goOn();
  static void playAgain(const std::shared_ptr<HoleDescriptor>& hole);  // one that was left for it

  static bool isUnderWay();
  static void stopAtMap();  // no next hole and no replay: something waits for the map
  // Something else leads on from here. To the map: it comes at once, without anything on the way there.
  static void end();
  static void endOnMap();

  WayOn(std::shared_ptr<HoleDescriptor> hole, std::optional<HoleOutcome> outcome, Goal goal);

 private:
  using Step = void (WayOn::*)();
  Callback<> step(Step next) { return Callback<>(bind(next)).weak(); }  // untold once the way has ended

  void announceWin() const;
  void setOut();
  bool hasLives() const;
  void play();
  void onLivesOffered();
  void promptForPush();
  void offerLogin();
  void goToMap();
  void showMap() const;
  void planStepOnMap();
  void arrive();

  const std::shared_ptr<HoleDescriptor> _hole;
  const std::optional<HoleOutcome> _outcome;  // none: it was left
  Goal _goal;
  Callback<> _stepOnMap;
  Gate::Hold _noWays;
};
