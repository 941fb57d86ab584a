#pragma once

#include "game/hole/prompts/RatingBoard.h"

// Asks whether the player enjoys the game: yes leads to the shop's rating page, no to a page for feedback.
// Either answer is thanked with a gift (ClaimRewardDialog); the red X is not.
class RatingDialog : public RatingBoard {
 public:
  static void open() { make<RatingDialog>()->show(); }

 protected:
  void initDialog() override;
  void onClickClose(Event& tap) override;

 private:
  void onYes();
  void onNo();
  void answer(const char* response, const Callback<>& onClosed);
};
