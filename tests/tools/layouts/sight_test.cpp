/*
 * Checks the rules that tell whether a layout of cards can be read by a player. Small layouts go
 * through faultsAmong(), which looks at the cards alone, or faultsIn(), which also knows the
 * screen, its obstacles and the note. Cards are named by their index, and the faults come back as
 * sentences.
 */
#include <gtest/gtest.h>

#include "layouts/SightRules.h"

namespace {

// A card's covers are the indices of the cards that lie on it and block it; x and y are its
// centre.
sight::Card back(double x, double y, std::vector<int> covers = {}, double rotation = 0) {
  return {{x, y, rotation}, false, std::move(covers)};
}

sight::Card face(double x, double y, std::vector<int> covers = {}, double rotation = 0) {
  return {{x, y, rotation}, true, std::move(covers)};
}

TEST(SightRules, NameWhatMisleadsAPlayer) {
  // The percentages fit a card 128 high: at a distance of 115, 13 of 128 rows are hidden, or 10 %,
  // and at 16 it is 112, or 87 %. The card turned by 45 has two upright ones beside it, so that
  // "most cards lean" doesn't apply.
  const struct {
    sight::Cards cards;
    std::string fault;
  } cases[] = {
      {{back(0, 0, {1, 2}), face(-48, 50), face(48, 50)}, ""},
      {{face(0, 0, {1}), face(0, 75)}, ""},
      {{back(0, 0, {1}), back(0, 55, {2}), face(0, 115)}, ""},  // the tip on card 0 has to go before card 1
      {{back(0, 0, {1}), face(70, 100)}, "card 0 looks free of card 1, which blocks it"},
      {{face(0, 0), face(0, 115)}, "card 1 hides 10 % of card 0"},
      {{back(0, 0, {1}), face(0, 16)}, "card 1 hides 87 % of card 0"},
      {{back(0, 0, {1, 2}), face(-48, 0), face(48, 0)}, "card 0 is out of sight"},
      {{face(0, 0, {1}), face(0, 50)}, "card 0 lies face up and can't be read"},
      {{face(0, 0, {1}), back(0, 75)}, "card 0 lies face up under a back"},
      {{back(0, 0)}, "card 0 is free and lies face down"},
      {{face(0, 0, {}, 45), face(200, 0), face(400, 0)}, "card 0 leans too far"},
      {{face(0, 0, {}, 25)}, "most cards lean"},
  };
  for (const auto& [cards, fault] : cases) {
    const auto faults = sight::faultsAmong(cards);
    // Compares the first fault alone, so the order in which the rules report matters.
    EXPECT_EQ(faults.empty() ? "" : faults.front(), fault);
  }
}

TEST(SightRules, TurnedCornersCount) {
  const sight::Room room = {.screen = {0, 0, 1024, 768}, .obstacles = {{"the stars", {800, 0, 1024, 100}}}};
  EXPECT_TRUE(sight::faultsIn(room, {face(50, 300), face(900, 166)}).empty());
  // Upright, a card 128 high at y 166 ends at 102, just clear of the obstacle's edge at 100.
  // Turned by 10 degrees, its corners reach further out on both axes.
  EXPECT_EQ(sight::faultsIn(room, {face(50, 300, {}, 10), face(900, 166, {}, 10)}),
            (std::vector<std::string>{"card 0 leaves the screen", "card 1 reaches the stars"}));
}

TEST(SightRules, TheNoteMayHideAnythingButAFreeRank) {
  const sight::Room room = {.screen = {0, 0, 1024, 768}, .obstacles = {}, .note = {0, 0, 270, 200}};
  EXPECT_TRUE(sight::faultsIn(room, {back(100, 200, {1}), face(100, 260)}).empty());
  EXPECT_EQ(sight::faultsIn(room, {face(100, 250)}),
            std::vector<std::string>{"card 0 is free under the challenge's note"});
}

}  // namespace
