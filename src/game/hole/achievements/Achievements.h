#pragma once

#include <memory>
#include <vector>

#include "game/hole/achievements/PlayerAchievement.h"
#include "net/NetError.h"
#include "platform/core/Callback.h"

class FriendData;
class GameCard;

// The player's achievements. The server defines, counts and rewards them. During a hole the game counts
// along, only to raise a toast at the moment when a tier is reached: every fetch replaces what it has
// counted.
class Achievements {
 public:
  using Entry = std::shared_ptr<PlayerAchievement>;
  using List = std::vector<Entry>;

  Achievements() = delete;

  // Those to be claimed first, then the open ones by level and progress, the claimed ones last.
  static const List& achievements();
  static bool hasAchievements() { return !achievements().empty(); }
  static int getNumUnclaimedRewards();

  // After an error the list stays as it was. The object of onComplete is held weakly.
  using Outcome = Callback<const NetError*>;  // the error, or none
  static void getAchievements(const Outcome& onComplete = nullptr);
  // Up to five that the friend has completed, into his record.
  static void getFriendAchievements(const std::shared_ptr<FriendData>& player, const Callback<>& onComplete);
  static void addAchievement(const Entry& achievement);  // in place of the one with its id
  static void onPushed(const messages::Achievement& record);

  // Counting.
  static void onClearCard(const GameCard& card);
  static void onUpdateStreak(int streak) { setAchievementProgress(AchievementObjective::STREAK, streak); }
  static void onEnterFire() { addAchievementProgress(AchievementObjective::FIRE, 1); }
  static void onEnterFlawless() { addAchievementProgress(AchievementObjective::FLAWLESS, 1); }
  static void onEnterTarvo() { addAchievementProgress(AchievementObjective::TARVO, 1); }
  static void onUsePowerup(const messages::PremiumItem& item);
  static void addAchievementProgress(AchievementObjective objective, int delta);
  static void setAchievementProgress(AchievementObjective objective, int value);  // only upwards

  // The one way to a toast: once for a tier, and only for a player who has come far enough.
  static void showAchievementNotification(PlayerAchievement& achievement, int tier);
};
