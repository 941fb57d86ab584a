#pragma once

#include <string>

#include "game/screens/daily/RewardScreen.h"

class PlayerAchievement;

// The prize of a completed achievement.
class AchievementRewardDialog : public RewardScreen {
 public:
  // Claims the prize and then shows it. onDone, whose object is held weakly, is called when that dialog
  // closes: not at all when the server gives no prize.
  static void show(const PlayerAchievement& achievement, const Callback<>& onDone = nullptr);

  AchievementRewardDialog(const messages::Prize& prize, const std::string& achievementName,
                          const Callback<>& onDone);
  using RewardScreen::show;
};
