#pragma once

#include <string>
#include <vector>

#include "Outline.h"

// A player must see at a glance which cards are free, and what taking one will uncover. These rules say
// whether a tableau lets him; data/layouts/README.md has them in words.
namespace sight {

struct Card : table::Pose {
  bool isFaceUp = false;
  std::vector<int> covers;  // numbers of the cards that block this one
  bool isLocked = false;    // by a hazard; it shows no rank
};
using Cards = std::vector<Card>;  // the lowest first

// Where cards may lie.
struct Room {
  struct Obstacle {
    std::string name;
    table::Box box;
  };
  table::Box screen;
  std::vector<Obstacle> obstacles;
  table::Box note = {};  // of the challenge; it comes down for some seconds, over anything but a free rank
  table::Box messages = {};  // at the top; they come at any time, so they may hide no rank at all
};

// Whether one of the two hides enough of the other to be seen to block it.
bool overlapPlainly(const table::Pose& a, const table::Pose& b);
bool showsRankAndSuit(const Cards& cards, int card);

// A sentence for each fault.
std::vector<std::string> faultsAmong(const Cards& cards);
std::vector<std::string> faultsIn(const Room& room, const Cards& cards);

}  // namespace sight
