#pragma once

#include <optional>
#include <string_view>

// What an achievement counts, by the numbers that the server uses.
enum class AchievementObjective {
  STAR = 1,
  POINT,
  CARD,
  POWERUP,
  JOKER,
  DEFUSER,
  SHUFFLE,
  BULLSEYE,
  ANTIHAZARD,
  FLIPSIDE,
  ZINDERALIZER,
  MULLIGAN,
  SPADE,
  CLUB,
  HEART,
  DIAMOND,
  HAZARD,
  ROUGH,
  SAND,
  WATER,
  CRABGRASS,
  STREAK,
  FLAWLESS,
  FIRE,
  TARVO,
  TOURNAMENT,
  DAILY,
  HOLE,
  COURSE,
  FRIEND,
  SENDLIFE,
  GETLIFE,
  BRAG,
  LIKE,
  AUTH,
};

// None for a number or a name that the game doesn't know. A power-up's objective has the name of its item.
std::optional<AchievementObjective> objectiveFromValue(int value);
std::optional<AchievementObjective> objectiveFromName(std::string_view name);
