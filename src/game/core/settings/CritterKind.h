#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>

// Kinds of critter cards, by the numbers that settings and documents give them.
enum class CritterKind {
  BONUS_SKYBALL = 1,
  BONUS_WORM,
  BONUS_EXPLOSIVE,
  BONUS_CHANCE,
  BONUS_LUCKYBOUNCE,
  BONUS_FIRE,
  BONUS_BIRDDROP,
  BONUS_DAREZOSWILD,  // the joker
};

// Of the kind's cards.
constexpr int valueOf(CritterKind kind) {
  return static_cast<int>(kind);
}

// What sets the kinds apart. BonusCard knows what each does when it is played.
struct CritterTraits {
  CritterKind kind;
  const char* name;             // for hole data, scripts and reports
  const char* face;             // its picture on the sheet of cards
  std::string_view layoutType;  // under which layouts name its cards; empty: they have none
  // The setting that says from which hole on it may be dealt; none: it never is.
  const char* firstHole = nullptr;
  const char* lesson = nullptr;  // the text with which the player meets it
  // The lesson is given at that first hole, and the data of a hole that name the critter as their tutorial
  // make it the first. The other critters are taught in the second hole of the game.
  bool isTaughtAtFirstHole = false;
};

// In the order in which a hole lists the kinds that it may deal. What a seed deals depends on it, so new
// kinds go to the end.
inline constexpr auto AllCritters = [] {
  using enum CritterKind;
  return std::to_array<CritterTraits>({
      {BONUS_WORM, "worm", "card_worm", "P02", "WormUnlocksAtHole", "TUTORIAL_WORM"},
      {BONUS_SKYBALL, "skyball", "card_skyball", "P01", "SkyballUnlocksAtHole", "TUTORIAL_SKYBALL"},
      {BONUS_EXPLOSIVE, "explosive", "card_bomb", "P03", "BombUnlocksAtHole", "TUTORIAL_BOMB"},
      {BONUS_LUCKYBOUNCE, "luckyBounce", "card_luckyBounce", "P05", "LuckyBounceUnlocksAtHole",
       "TUTORIAL_LUCKY", true},
      {BONUS_BIRDDROP, "birdDrop", "card_bird", "P15", "BirdDropUnlocksAtHole", "TUTORIAL_BIRD", true},
      {BONUS_FIRE, "fire", "card_fire", "P09", "FireBonusUnlocksAtHole"},
      {BONUS_CHANCE, "chance", "card_chance", "P04"},
      {BONUS_DAREZOSWILD, "darezosWild", "powerupCard1009", ""},
  });
}();
static_assert(std::ranges::all_of(AllCritters, [](const CritterTraits& critter) {
  return !critter.isTaughtAtFirstHole || (critter.firstHole && critter.lesson);
}));

// None for a number without a kind.
constexpr const CritterTraits* findCritter(int value) {
  const auto found = std::ranges::find(AllCritters, CritterKind{value}, &CritterTraits::kind);
  return found == AllCritters.end() ? nullptr : &*found;
}

// None for all other types of cards.
constexpr const CritterTraits* findCritterInLayout(std::string_view type) {
  const auto found = std::ranges::find(AllCritters, type, &CritterTraits::layoutType);
  return type.empty() || found == AllCritters.end() ? nullptr : &*found;
}

// The value of its setting, which servers and hole data move. For critters that have one.
std::int32_t& firstHoleOf(const CritterTraits& critter);
