#pragma once

#include <memory>
#include <string>

#include "platform/data/Value.h"

struct Tournament {
  std::string name;
  bool hasStarted() const { return false; }
};

// Timed tournaments on courses of their own. None is ever running yet.
class TournamentEvent {
 public:
  static inline std::shared_ptr<TournamentEvent> Current;  // only tests set one

  static void init(const Value& /*events*/) {}
  static std::shared_ptr<TournamentEvent> getCurrentEvent() { return Current; }
  static std::shared_ptr<TournamentEvent> getLastEvent() { return nullptr; }
  static std::shared_ptr<TournamentEvent> getEventForCourse(int /*courseId*/) { return nullptr; }
  static int getCurrentTournamentID() { return 0; }
  static int getNumLivesRequiredToPlay(int /*holeId*/) { return 0; }  // beyond the one of every hole

  std::string name;
  std::string entryCode;
  bool hasPlayed = false;

  const Tournament* getCurrentTournament() const { return nullptr; }
  const Tournament* getFirstTournament() const { return nullptr; }
  bool canPlay() const { return entryCode.empty(); }
  bool shouldEnterCode() const { return !entryCode.empty(); }
  void showSummary() {}
  void showLeaderboard() {}
};
