#pragma once

#include "game/hole/courses/TournamentEvent.h"

// A player's total on its way from the scorecard to the leaderboard. It is a value of its own because a login
// on the way closes the scorecard.
struct TournamentEntry {
  TournamentEvent::Ptr event;
  const Tournament* tournament = nullptr;  // of the event
  int score = 0, stars = 0;

  // Asks who is not logged in to do so first. The three holes start afresh at once, and come back if the
  // server has not taken the score.
  void submit() const;
  void skip() const { gotoLeaderboard(false); }

 private:
  void send(bool wasPlayedAsGuest) const;
  void gotoLeaderboard(bool afterSubmit) const;
};
