/*
 * Turns the tier sizes in the settings into answers about a streak: how many cards a tier takes
 * and how many tiers are already full.
 */
#include "game/kit/assets/StreakFills.h"

#include <algorithm>
#include <cstddef>
#include <vector>

#include "game/core/settings/ScoringSettings.h"

namespace {

constexpr int LeastRequirement = 5;

// Never returns an empty list: without a positive entry the default size stands in, so callers may
// use the last element unchecked.
std::vector<int> tierSizes(int least) {
  std::vector<int> sizes;
  for (const Value& entry : GameSettings::GreatShotCount) {
    if (entry.integer() > 0) sizes.push_back(std::max(least, entry.integer()));
  }
  if (sizes.empty()) sizes.push_back(std::max(least, GameSettings::DefaultGreatShotCount));
  return sizes;
}

// With sizes 7 and 5, streak 17 leaves 10, then 5 after the listed tiers; 5 / 5 adds a third fill.
int fillsReached(int streak, const std::vector<int>& sizes) {
  int fills = 0;
  for (const int size : sizes) {
    if (size > streak) return fills;
    streak -= size;
    ++fills;
  }
  return fills + streak / sizes.back();
}

}  // namespace

bool StreakFills::hasValidTiers() {
  const ValueList& entries = GameSettings::GreatShotCount;
  const auto isPositive = [](const Value& entry) { return entry.integer() > 0; };
  return !entries.empty() && std::all_of(entries.begin(), entries.end(), isPositive);
}

int StreakFills::requirement(int tier) {
  const std::vector<int> sizes = tierSizes(LeastRequirement);
  return sizes[std::min(static_cast<std::size_t>(tier), sizes.size() - 1)];
}

int StreakFills::meterFills(int streak) {
  return fillsReached(streak, tierSizes(LeastRequirement));
}

int StreakFills::count(int streak) {
  return fillsReached(streak, tierSizes(1));
}

bool StreakFills::isFill(int streak) {
  return streak > 0 && count(streak) > count(streak - 1);
}
