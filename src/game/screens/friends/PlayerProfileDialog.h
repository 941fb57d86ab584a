#pragma once

#include <memory>
#include <vector>

#include "game/kit/ui/DialogBase.h"

class FriendData;

// The cards of some players. They are still to be drawn: the dialog closes as soon as it is shown.
class PlayerProfileDialog : public DialogBase {
 public:
  static constexpr int PLAYER_MESSAGE_FROM_MAP = 1;

  PlayerProfileDialog(const std::vector<std::shared_ptr<FriendData>>& /*players*/, int /*messageMode*/,
                      int /*leaderboardHoleID*/ = 0)
      : DialogBase(false, false) {}
  void show(const Callback<>& /*onShow*/ = nullptr) override { removeFromOpenDialogList(); }
};
