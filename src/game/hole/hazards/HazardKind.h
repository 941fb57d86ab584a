#pragma once

#include <optional>

#include "messages/AchievementObjective.h"

class MiniLog;

// What lies on a card of the tableau. Hazard.h has the rules.
enum class HazardKind { NONE, ROUGH, WATER, SANDWEDGE, CRABGRASS };

// What else sets the kinds apart.
struct HazardTraits {
  const char* name;
  const char* sound;         // of its clearing
  int MiniLog::*numCleared;  // where the hole's statistics count it
  std::optional<AchievementObjective> achievement;
};
const HazardTraits& traitsOf(HazardKind kind);
