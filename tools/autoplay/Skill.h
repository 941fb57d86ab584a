#pragma once

#include <array>
#include <string_view>

// How well somebody plays.
struct Skill {
  std::string_view name;
  double overlooks;     // chance that a card that plays isn't seen
  int cardsAhead;       // how far the player plans; 0: takes any card
  double thinkSeconds;  // from one move to the next, on average

  static const std::array<Skill, 3> All;  // from the worst to the best
  static constexpr std::size_t Beginner = 0, Fair = 1, Good = 2;
};

inline constexpr std::array<Skill, 3> Skill::All = {{
    {.name = "beginner", .overlooks = 0.08, .cardsAhead = 0, .thinkSeconds = 2},
    {.name = "fair", .overlooks = 0.02, .cardsAhead = 1, .thinkSeconds = 1.2},
    {.name = "good", .overlooks = 0, .cardsAhead = 3, .thinkSeconds = 0.7},
}};
