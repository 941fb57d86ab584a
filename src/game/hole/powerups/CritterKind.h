#pragma once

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

// For scripts and reports, by number.
inline constexpr const char* CritterNames[] = {
    "", "skyball", "worm", "explosive", "chance", "luckyBounce", "fire", "birdDrop", "darezosWild"};
