/*
 * Measures a progress count against a list of tier targets and derives the current tier, the
 * completed tier and the fraction reached from it. The getters work these out afresh from
 * _progress, so setProgress has no other figures to update. Once the achievement is completed, or
 * if it has no targets, they fall back to fixed answers instead of indexing the list.
 */
#include "game/hole/achievements/PlayerAchievement.h"

#include <algorithm>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/LocalStorage.h"
#include "messages/Messages.h"

namespace {

constexpr const char* SeenMarksKey = "AchievementSeen";

}  // namespace

// The key of the seen mark is made from _id, so _id must stay declared before _seenMark: members
// are initialised in order of declaration.
PlayerAchievement::PlayerAchievement(const messages::Achievement& record)
    : _id(record.id()),
      _objective(record.objective()),
      _level(record.level()),
      _rewardItemId(record.reward_item_id()),
      _tierTargets(record.tier_targets().begin(), record.tier_targets().end()),
      _progress(record.progress()),
      _completed(record.time_completed() > 0),
      _hasClaimedReward(record.has_claimed_reward()),
      _seenMark(std::as_const(LocalStorage::Data())[SeenMarksKey].map()[std::to_string(_id)].integer()) {}

std::string PlayerAchievement::name() const {
  return L["ACHNAME" + std::to_string(_id)];
}

std::string PlayerAchievement::task() const {
  return LocalizedStrings::fill(L["ACHDESC" + std::to_string(_objective)],
                                {{"%num%", Util::numberFormat(getCurrentTierTarget())}});
}

std::uint32_t PlayerAchievement::getRibbonColor() const {
  constexpr std::uint32_t Gold = 0xFFCC33;
  constexpr std::uint32_t ByLevel[HighestLevel] = {0x0000CC, 0x00CCFF, 0xAA33CC, 0xCC0000, 0xFF33FF};
  // The clamp keeps the index within the table: level 0 gets the first colour, level 7 the fifth.
  return _completed ? Gold : ByLevel[std::clamp(_level, 1, HighestLevel) - 1];
}

// With targets 10, 20 and 30, a progress of 30 is stored and leaves the achievement open; 31 is
// stored as 30 and completes it.
void PlayerAchievement::setProgress(int progress) {
  _progress = progress;
  if (!hasTierAhead() || progress <= _tierTargets.back()) return;
  _progress = _tierTargets.back();
  _completed = true;
}

// With targets 10, 20 and 30, progress 9 gives tier 0, 10 gives 1, and 20 or more gives 2. Without
// targets the loop is skipped and the result is -1.
int PlayerAchievement::getTierForProgress(int progress) const {
  const int last = tierCount() - 1;
  for (int tier = 0; tier < last; ++tier) {
    if (progress < _tierTargets[static_cast<std::size_t>(tier)]) return tier;
  }
  return last;
}

int PlayerAchievement::getTierCompleted() const {
  return hasTierAhead() ? getCurrentTier() - 1 : tierCount() - 1;
}

// Without a tier ahead the progress itself is returned, so task() then names the number reached.
int PlayerAchievement::getCurrentTierTarget() const {
  return hasTierAhead() ? _tierTargets[static_cast<std::size_t>(getCurrentTier())] : _progress;
}

double PlayerAchievement::getTierProgress() const {
  if (_completed) return 1;
  // The second test also prevents a division by zero. The fraction counts from 0, not from the
  // tier before: 15 with targets 10 and 20 gives 0.75.
  if (_tierTargets.empty() || getCurrentTierTarget() <= 0) return 0;
  return std::clamp(static_cast<double>(_progress) / getCurrentTierTarget(), 0.0, 1.0);
}

int PlayerAchievement::getTarget() const {
  return hasTierAhead() ? _tierTargets.back() : _progress;
}

// The mark is one higher than the tier, so that 0 can mean none. After tier 1 it is 2, and
// hasSeenNotification holds for tiers 0 and 1 but not for 2.
void PlayerAchievement::setSeenNotification(int tier) {
  _seenMark = tier + 1;
  LocalStorage::Data()[SeenMarksKey].makeMap()[std::to_string(_id)] = _seenMark;
  LocalStorage::update();
}
