#include "game/hole/hazards/HazardKind.h"

#include <array>

#include "game/hole/board/MiniLog.h"
#include "game/kit/assets/SoundIds.h"

const HazardTraits& traitsOf(HazardKind kind) {
  using Objective = AchievementObjective;
  static const std::array<HazardTraits, 5> Traits = {{
      {"none", "", nullptr, std::nullopt},
      {"rough", SoundIds::PowerupAntihazardRough, &MiniLog::NumRoughHazardsCleared, Objective::ROUGH},
      {"water", SoundIds::PowerupAntihazardWater, &MiniLog::NumWaterHazardsCleared, Objective::WATER},
      {"sandWedge", SoundIds::PowerupAntihazardSand, &MiniLog::NumSandHazardsCleared, std::nullopt},
      {"crabgrass", SoundIds::PowerupAntihazardRough, &MiniLog::NumCrabgrassHazardsCleared,
       Objective::CRABGRASS},
  }};
  return Traits.at(static_cast<std::size_t>(kind));  // a kind without a row is a fault
}
