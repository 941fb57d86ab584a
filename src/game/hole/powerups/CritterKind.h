#pragma once

#include <memory>
#include <span>
#include <string_view>

class GameBoard;
class GameCard;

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

// What else sets the kinds apart.
struct CritterTraits {
  CritterKind kind;
  const char* name;             // for scripts and reports
  std::string_view layoutType;  // under which layouts name its cards; empty: they have none
  const char* lesson;           // the text with which the player meets it
  // What it sets loose when its card has left the tableau; none for those that are never dealt.
  void (*play)(const std::shared_ptr<GameBoard>& board, const std::shared_ptr<GameCard>& card);
};
std::span<const CritterTraits> allCritters();
const CritterTraits* findCritter(int value);  // none for a number without a kind
