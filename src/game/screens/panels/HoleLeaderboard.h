#pragma once

#include <memory>
#include <vector>

#include "game/services/friends/FriendsList.h"
#include "renderer/elements/VortElementContainer.h"

class Clip;
class GenericEaser;
class HoleDescriptor;
class LeaderboardEntry;

// The scoreboard that rises from the lower edge under a hole's panel: a row of the players who have won the
// hole, the best first. A player without friends is invited to log in.
class HoleLeaderboard : public VortElementContainer {
 public:
  static constexpr int VIEWPORT_WIDTH = 920;

  // selfRank: the player's place from 0, when it is known and he is not among the players.
  HoleLeaderboard(std::shared_ptr<HoleDescriptor> hole, FriendsList::Friends players, int selfRank = -1);
  void setUp() override;

  void show();                               // then the row scrolls to the player. Once closed: nothing
  void showAbove(const VortElement& panel);  // and so under any dialog that has opened over the panel
  void close();                              // it slides down and cleans up
  void cleanup();

  const std::vector<std::shared_ptr<LeaderboardEntry>>& entries() const { return _entries; }
  bool isInviting() const { return _isInviting; }
  // How far the row is scrolled; motions set it as the property of that name.
  double friendContainerX() const { return _row ? _row->x() : 0; }
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;

 private:
  void build();
  void writeInvitation(Clip& invitation) const;
  void addEntries();
  void addOwnEntry();
  void addEntry(const FriendsList::Friend& player, int rank, int total);
  bool scrolls() const;
  void hideUnseenEntries();
  void centerOnPlayer();
  void slideDown();
  void release();

  void logIn();
  void onLoginDone();
  void showAnew();

  std::shared_ptr<HoleDescriptor> _hole;
  FriendsList::Friends _players;
  int _selfRank;
  std::shared_ptr<VortImage> _shade;  // of the same sheet as the board
  std::shared_ptr<VortElementContainer> _row;
  std::vector<std::shared_ptr<LeaderboardEntry>> _entries;
  int _contentWidth = 0;
  std::weak_ptr<GenericEaser> _slide;
  bool _isInviting = false;
  bool _closed = false;
};
