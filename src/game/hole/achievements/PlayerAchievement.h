#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "messages/AchievementObjective.h"
#include "messages/MessagesFwd.h"

// One achievement as the server has told it, with a progress that the game may count on by itself. Tiers are
// counted from 0; -1 is none.
class PlayerAchievement {
 public:
  static constexpr int HighestLevel = 5;  // that has a colour of its own

  explicit PlayerAchievement(const messages::Achievement& record);

  int id() const { return _id; }
  std::optional<AchievementObjective> objective() const { return objectiveFromValue(_objective); }
  int level() const { return _level; }
  const std::vector<int>& tierTargets() const { return _tierTargets; }
  int tierCount() const { return static_cast<int>(_tierTargets.size()); }
  bool completed() const { return _completed; }
  bool hasClaimedReward() const { return _hasClaimedReward; }
  int rewardItemId() const { return _rewardItemId; }  // 0: none

  std::string name() const;
  std::string task() const;  // names the current tier's target
  std::uint32_t getRibbonColor() const;

  int progress() const { return _progress; }
  void setProgress(int progress);  // above the last target: completes the achievement

  // A tier is current until its target is reached; the last one stays so.
  int getTierForProgress(int progress) const;
  int getCurrentTier() const { return getTierForProgress(_progress); }
  int getTierCompleted() const;
  int getCurrentTierTarget() const;
  double getTierProgress() const;  // 0 to 1
  int getTarget() const;

  // Whether the toast of a tier was shown; kept in the player's store.
  bool hasSeenNotification(int tier) const { return _seenMark > tier; }
  void setSeenNotification(int tier);

 private:
  bool hasTierAhead() const { return !_completed && !_tierTargets.empty(); }

  int _id, _objective, _level, _rewardItemId;
  std::vector<int> _tierTargets;
  int _progress;
  bool _completed, _hasClaimedReward;
  int _seenMark;  // one more than the last tier that was toasted
};
