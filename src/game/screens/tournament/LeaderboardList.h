#pragma once

#include <map>
#include <memory>
#include <vector>

#include "framework/Gate.h"
#include "game/hole/courses/Tournament.h"
#include "messages/Messages.h"
#include "renderer/elements/VortElementContainer.h"

class DisplayContainer;
class TopScorePlayer;

// The rows of the tournament leaderboard, as one picture. It fetches a tournament's scores and who made them,
// and remembers the scores for as long as it lives. What answers for a tournament shown earlier shows
// nothing.
class LeaderboardList : public VortElementContainer {
 public:
  static constexpr int ArtFrame = 2;  // of the scorecard's symbol
  static std::shared_ptr<DisplayContainer> takeRows(DisplayContainer& art);

  // The picture behind the list is there while it has no rows.
  LeaderboardList(const Callback<>& onScores, std::shared_ptr<VortElement> emptyPicture)
      : _onScores(onScores.weak()), _emptyPicture(std::move(emptyPicture)) {}

  void setTournament(const Tournament& tournament);
  // The player's own entry there; 0 without one, and until the server has answered.
  int getPlayerScore() const { return scores().player_score(); }
  int getPlayerStars() const { return scores().player_stars(); }

  void stopWaiting();  // the list stays as it is
  void cleanup();

 private:
  using Scores = messages::GetTournamentScoresReply;
  static constexpr int RowCount = 5;

  const Scores& scores() const;
  void onReply(int tournamentId, const Scores* reply);
  void showScores();
  void onPlayerKnown();
  void drawRows();
  void showText(const std::string& text);
  void clear();

  Callback<> _onScores;
  std::shared_ptr<VortElement> _emptyPicture;
  Tournament _tournament;
  std::map<int, Scores> _cachedScores;  // by tournament
  bool _awaitsReply = false;
  Gate::Hold _spinner;
  std::vector<std::shared_ptr<TopScorePlayer>> _players;
  int _playersPending = 0;
  std::shared_ptr<VortImage> _rows;
};
