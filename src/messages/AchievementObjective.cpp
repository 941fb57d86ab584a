/*
 * Turns numbers and names into objectives by their place in one table, so the table must keep the
 * order of the enum.
 */
#include "messages/AchievementObjective.h"

#include <algorithm>
#include <iterator>

namespace {

// In the order of their numbers, from 1 on.
constexpr std::string_view ObjectiveNames[] = {
    "star",     "point",      "card",     "powerup", "joker",      "defuser", "shuffle",
    "bullseye", "antihazard", "flipside", "megas",   "mulligan",   "spade",   "club",
    "heart",    "diamond",    "hazard",   "rough",   "sand",       "water",   "crabgrass",
    "streak",   "flawless",   "fire",     "tarvo",   "tournament", "daily",   "hole",
    "course",   "friend",     "sendlife", "getlife", "brag",       "like",    "auth"};
// Catches a missing or surplus name, but not two that have changed places.
static_assert(std::ssize(ObjectiveNames) == static_cast<int>(AchievementObjective::AUTH));

}  // namespace

std::optional<AchievementObjective> objectiveFromValue(int value) {
  if (value < 1 || value > std::ssize(ObjectiveNames)) return std::nullopt;
  return static_cast<AchievementObjective>(value);
}

std::optional<AchievementObjective> objectiveFromName(std::string_view name) {
  // "star" is at index 0 and becomes 1. An unknown name gives the index past the end, 35, and 36
  // is refused as out of range.
  const auto index = std::ranges::find(ObjectiveNames, name) - std::begin(ObjectiveNames);
  return objectiveFromValue(static_cast<int>(index) + 1);
}
