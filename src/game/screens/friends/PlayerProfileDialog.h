#pragma once

#include <memory>
#include <vector>

#include "game/kit/ui/DialogBase.h"
#include "game/screens/friends/ProfileCard.h"

// The cards of one or more players, over whatever is on the screen. Several scroll; a tap beside them closes
// the dialog.
//
//   make<PlayerProfileDialog>(friends, PlayerProfileDialog::PLAYER_MESSAGE_FROM_MAP, holeId)->show();
class PlayerProfileDialog : public DialogBase {
 public:
  // Where it was opened. That decides which messages a friend's bubble proposes.
  static constexpr int PLAYER_MESSAGE_FROM_MAP = 1;
  static constexpr int PLAYER_MESSAGE_FROM_LEADERBOARD = 2;
  static constexpr int PLAYER_MESSAGE_PANEL_FROM_TOURNAMENT = 3;

  PlayerProfileDialog(std::vector<std::shared_ptr<FriendData>> players, int messageMode,
                      int leaderboardHoleID = 0);

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override { onGone(); }
  void onClickClose(Event& tap) override;
  void cleanup() override;

 private:
  void addCardsInSight();
  void addFriend(const std::shared_ptr<FriendData>& player);
  void listenForTaps();

  void onTapBubble(const std::shared_ptr<VortElement>& bubble, const std::shared_ptr<FriendData>& player);
  void openMessages(const std::shared_ptr<FriendData>& player);
  void onMessagesDone() { _hasSubDialog = false; }
  int messageTypeFor(const FriendData& player) const;

  std::vector<std::shared_ptr<FriendData>> _players;
  int _messageMode, _holeId;
  ProfileCard::Art _art;
  std::shared_ptr<VortElementContainer> _cards;
  bool _hasSubDialog = false;  // a friend's messages are open
};
