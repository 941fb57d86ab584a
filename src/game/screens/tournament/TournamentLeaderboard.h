#pragma once

#include <memory>

#include "game/screens/tournament/TournamentDialog.h"

class LeaderboardList;

// The five best scores of a tournament and the player's own, with arrows to the event's other tournaments.
class TournamentLeaderboard : public TournamentDialog {
 public:
  // In place of the map; an event without tournaments leads back to it. One that is open stays.
  static void showLeaderboard(const TournamentEvent::Ptr& event, bool submittedScore = false);

  TournamentLeaderboard(TournamentEvent::Ptr event, bool submittedScore);

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onVisible() override;
  void onLeaving() override;
  void cleanup() override;

 private:
  const Tournament& shown() const { return _event->tournamentList.at(_shownIndex); }
  void showTournament(std::size_t index);
  void updatePlayerScore();
  void countDown();

  void raiseSign();
  void goOn();
  void onClickLeft();
  void onClickRight();
  void onClickPlay();

  bool _submittedScore;
  std::size_t _shownIndex = 0;
  bool _leadsToScorecard = false;
  std::shared_ptr<LeaderboardList> _list;
  std::shared_ptr<VortTextRendered> _name, _score, _stars;
  std::shared_ptr<VortElement> _coin;  // beside the stars
  std::shared_ptr<ButtonBase> _leftArrow, _rightArrow;
};
