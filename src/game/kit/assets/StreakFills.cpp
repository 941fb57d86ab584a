#include "game/kit/assets/StreakFills.h"

#include <algorithm>
#include <cstddef>

#include "game/core/settings/GameSettings.h"

namespace {

constexpr int LeastRequirement = 5;

// As configured; 0 ends nothing and is passed over.
int sizeOfTier(int tier) {
  const ValueList& sizes = GameSettings::GreatShotCount;
  if (sizes.empty()) return GameSettings::DefaultGreatShotCount;
  return sizes[std::min(static_cast<std::size_t>(tier), sizes.size() - 1)].integer();
}

int tierCount() {
  return std::max(1, static_cast<int>(GameSettings::GreatShotCount.size()));
}

}  // namespace

int StreakFills::requirement(int tier) {
  return std::max(LeastRequirement, sizeOfTier(tier));
}

int StreakFills::count(int streak) {
  int fills = 0;
  for (int tier = 0; tier < tierCount(); ++tier) {
    const int size = sizeOfTier(tier);
    if (size <= 0) continue;
    if (size > streak) return fills;
    streak -= size;
    ++fills;
  }
  const int last = sizeOfTier(tierCount() - 1);
  return last > 0 && streak > 0 ? fills + streak / last : fills;
}

bool StreakFills::isFill(int streak) {
  return streak > 0 && count(streak) > count(streak - 1);
}
