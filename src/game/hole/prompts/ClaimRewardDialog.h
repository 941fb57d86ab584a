#pragma once

#include "game/hole/prompts/RatingBoard.h"

// Thanks for an answer to the rating prompt. Any tap closes it, and closing claims the prize from the server.
// Once that has been granted, its card flies into the store; otherwise the player is told that it still
// waits.
class ClaimRewardDialog : public RatingBoard {
 public:
  static void open() { make<ClaimRewardDialog>()->show(); }

 protected:
  void initDialog() override;
  void moveOut(const Callback<>& onGone) override;

 private:
  std::shared_ptr<VortElementContainer> _gift;
};
