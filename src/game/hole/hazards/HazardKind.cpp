/*
 * Looks up the fixed traits of a hazard kind in a switch; what an entry leaves out stays null or
 * empty, so callers have to test the counter and the achievement before using them.
 */
#include "game/hole/hazards/HazardKind.h"

#include <stdexcept>

#include "game/hole/board/MiniLog.h"
#include "game/kit/assets/SoundIds.h"

HazardTraits traitsOf(HazardKind kind) {
  using enum HazardKind;
  using Objective = AchievementObjective;
  switch (kind) {  // the compiler warns of a kind that is left out
    case NONE:
      return {"none", ""};
    case ROUGH:
      return {"rough", SoundIds::PowerupAntihazardRough, &MiniLog::NumRoughHazardsCleared, Objective::ROUGH};
    case WATER:
      return {"water", SoundIds::PowerupAntihazardWater, &MiniLog::NumWaterHazardsCleared, Objective::WATER};
    // Counted in the statistics, but tied to no achievement.
    case SANDWEDGE:
      return {"sandWedge", SoundIds::PowerupAntihazardSand, &MiniLog::NumSandHazardsCleared};
    case CRABGRASS:
      return {"crabgrass", SoundIds::PowerupAntihazardRough, &MiniLog::NumCrabgrassHazardsCleared,
              Objective::CRABGRASS};
  }
  // Reached only by a value that matches no kind, such as a number cast to the enum.
  throw std::out_of_range("no such hazard");
}
