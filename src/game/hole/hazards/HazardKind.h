#pragma once

#include <optional>

#include "messages/AchievementObjective.h"

class MiniLog;

// What lies on a card of the tableau. Hazard.h has the rules, GameCardImage.cpp the looks. New kinds go to
// the end: the text of a kind's lesson is found by its number (INTRO_HAZARD_1). HoleLayout knows the types by
// which layouts name them.
enum class HazardKind { NONE, ROUGH, WATER, SANDWEDGE, CRABGRASS };

// What else sets the kinds apart.
struct HazardTraits {
  const char* name;
  const char* sound;                   // of its clearing
  int MiniLog::*numCleared = nullptr;  // where the hole's statistics count it, if they do
  std::optional<AchievementObjective> achievement;
};
HazardTraits traitsOf(HazardKind kind);
