#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <stdexcept>
#include <string_view>

#include "messages/AchievementObjective.h"

// What lies on a card of the tableau.
enum class HazardKind { NONE, ROUGH, WATER, SANDWEDGE, CRABGRASS };

// What sets the kinds apart. Hazard knows what each does when it is played.
struct HazardTraits {
  HazardKind kind;
  const char* name;             // for figures, scripts and reports
  std::string_view layoutType;  // under which layouts name its cards
  const char* picture;          // on the sheet of cards: lies over the face, the wedge in place of it
  const char* lesson;           // the text with which the player meets it
  std::string_view tutorial;    // the word by which the data of a hole bring that lesson there
  std::optional<AchievementObjective> achievement = std::nullopt;
};

// In the order in which the setting ShowHazardTutorialAtHoles has the holes of their lessons, so new kinds go
// to the end.
inline constexpr auto AllHazards = [] {
  using enum HazardKind;
  using Objective = AchievementObjective;
  return std::to_array<HazardTraits>({
      {WATER, "water", "W", "WaterCard", "INTRO_HAZARD_2", "waterHazards", Objective::WATER},
      {SANDWEDGE, "sandWedge", "D", "WedgeCard", "INTRO_HAZARD_3", "sandHazards"},
      {ROUGH, "rough", "R", "RoughCard", "INTRO_HAZARD_1", "roughHazards", Objective::ROUGH},
      {CRABGRASS, "crabgrass", "GG", "CrabgrassCard", "INTRO_HAZARD_4", "crabHazards", Objective::CRABGRASS},
  });
}();
static_assert(std::ranges::all_of(AllHazards,
                                  [](const HazardTraits& hazard) {
                                    return hazard.name && !hazard.layoutType.empty() && hazard.picture &&
                                           hazard.lesson && !hazard.tutorial.empty();
                                  }),
              "a hazard needs a name, a type in layouts, a picture, and a lesson with its word");

// Of any kind but NONE.
constexpr const HazardTraits& traitsOf(HazardKind kind) {
  const auto found = std::ranges::find(AllHazards, kind, &HazardTraits::kind);
  if (found == AllHazards.end()) throw std::out_of_range("no such hazard");
  return *found;
}

// None for all other types of cards.
constexpr const HazardTraits* findHazardInLayout(std::string_view type) {
  const auto found = std::ranges::find(AllHazards, type, &HazardTraits::layoutType);
  return found == AllHazards.end() ? nullptr : &*found;
}
