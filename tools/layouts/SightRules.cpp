/*
 * Checks whether a player can read a tableau from how its cards lie, and words each breach as a
 * sentence. faultsAmong compares the cards with each other, faultsIn compares them with the room
 * around them. Cards are numbered from the bottom up, and all the checks rest on that: only a
 * higher number can hide a card. Areas come from the outlines of the turned cards, so leaning ones
 * are measured exactly as they lie.
 */
#include "SightRules.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "game/hole/cards/RankArea.h"

namespace sight {

namespace {

using table::Box;
using table::Outline;
using Faults = std::vector<std::string>;

// Parts of a card that another one hides. Up to the first they only touch, with their round corners mostly.
constexpr double TouchingPart = 0.02, PlainPart = 0.15, LargestPart = 0.85;
constexpr double StripWidth = 14, StripLength = 40;  // of every card, in sight
constexpr double MostLean = 40, UsualLean = 20;      // degrees
const Box RankAndSuit = {RankArea.x, RankArea.y, RankArea.right(), RankArea.bottom()};
// Leaves room for rounding where areas are compared.
constexpr double Nothing = 1e-6;  // an area

Outline outlineOf(const table::Pose& card) {
  return table::outlineOf(table::Card, card);
}

// A share of one whole card, 92 x 128 units, and the same whichever of the two lies on top.
double hiddenPart(const table::Pose& a, const table::Pose& b) {
  return table::commonArea(outlineOf(a), outlineOf(b)) / table::Card.area();
}

// Goes by position and not by `covers`, so it also finds cards that hide a corner without
// blocking.
std::vector<Outline> outlinesOver(const Cards& cards, int card) {
  std::vector<Outline> outlines;
  for (std::size_t above = card + 1; above < cards.size(); ++above)
    if (hiddenPart(cards[card], cards[above]) > 0) outlines.push_back(outlineOf(cards[above]));
  return outlines;
}

bool isClearOf(const std::vector<Outline>& others, const Outline& outline, double leeway) {
  return std::ranges::all_of(
      others, [&](const Outline& other) { return table::commonArea(outline, other) <= leeway; });
}

// Slides a strip of 40 x 14 units over the card in steps of 2, first lying and then upright, until
// one place is clear of everything above. The strip is placed in the card's own frame and turns
// with it. Scattered bits in sight don't add up to a strip.
bool showsStrip(const Cards& cards, int card) {
  constexpr double Step = 2;
  const auto above = outlinesOver(cards, card);
  for (const table::Spot size : {table::Spot{StripLength, StripWidth}, {StripWidth, StripLength}}) {
    for (double y = table::Card.top; y + size.y <= table::Card.bottom; y += Step) {
      for (double x = table::Card.left; x + size.x <= table::Card.right; x += Step) {
        if (isClearOf(above, table::outlineOf({x, y, x + size.x, y + size.y}, cards[card]), Nothing))
          return true;
      }
    }
  }
  return false;
}

// For each card, all that have to go before it.
std::vector<std::set<int>> blockersOf(const Cards& cards) {
  std::vector<std::set<int>> blockers(cards.size());
  // Runs from the top card down, so that the blockers of every card above are complete when they
  // are copied. If 2 lies on 1 and 1 on 0, card 0 gets both 1 and 2.
  for (std::size_t card = cards.size(); card-- > 0;) {
    for (const int above : cards[card].covers) {
      blockers[card].insert(above);
      blockers[card].insert(blockers[above].begin(), blockers[above].end());
    }
  }
  return blockers;
}

std::string nameOf(int card) {
  return "card " + std::to_string(card);
}

// Looks at the blockers that are listed: each must lie higher and hide at least 15 % of the card,
// or the player can't tell why it is blocked.
void checkCovers(const Cards& cards, int card, Faults& faults) {
  for (const int above : cards[card].covers) {
    if (above < card || !overlapPlainly(cards[card], cards[above]))
      faults.push_back(nameOf(card) + " looks free of " + nameOf(above) + ", which blocks it");
    if (cards[card].isFaceUp && !cards[above].isFaceUp)
      faults.push_back(nameOf(card) + " lies face up under a back");
  }
}

// What lies on a card without having to go first would make a free card look blocked.
void checkOverlaps(const Cards& cards, int card, const std::set<int>& blockers, Faults& faults) {
  for (int above = card + 1; above < static_cast<int>(cards.size()); ++above) {
    const double part = hiddenPart(cards[card], cards[above]);
    // A card that hides 10 % is too little to count as a plain cover, so it passes only if it
    // blocks indirectly, through a card between. Above 85 % even a true blocker is a fault.
    if (part > LargestPart || (part > TouchingPart && !blockers.contains(above))) {
      faults.push_back(nameOf(above) + " hides " + std::to_string(static_cast<int>(100 * part)) + " % of " +
                       nameOf(card));
    }
  }
}

}  // namespace

bool overlapPlainly(const table::Pose& a, const table::Pose& b) {
  return hiddenPart(a, b) >= PlainPart;
}

bool showsRankAndSuit(const Cards& cards, int card) {
  // Tolerates 2 % of the rank's area for each card above, not for all of them together.
  return isClearOf(outlinesOver(cards, card), table::outlineOf(RankAndSuit, cards[card]),
                   TouchingPart * RankAndSuit.area());
}

Faults faultsAmong(const Cards& cards) {
  Faults faults;
  const auto blockers = blockersOf(cards);
  std::size_t leaning = 0;
  for (int card = 0; card < static_cast<int>(cards.size()); ++card) {
    checkCovers(cards, card, faults);
    checkOverlaps(cards, card, blockers[card], faults);
    if (!showsStrip(cards, card)) faults.push_back(nameOf(card) + " is out of sight");
    if (cards[card].isFaceUp && !showsRankAndSuit(cards, card))
      faults.push_back(nameOf(card) + " lies face up and can't be read");
    // A locked card may lie face down although nothing covers it.
    if (!cards[card].isFaceUp && !cards[card].isLocked && cards[card].covers.empty())
      faults.push_back(nameOf(card) + " is free and lies face down");
    if (std::abs(cards[card].rotation) > MostLean) faults.push_back(nameOf(card) + " leans too far");
    leaning += std::abs(cards[card].rotation) >= UsualLean;
  }
  // Half is enough: 5 of 10 cards at 20 degrees or more, to either side.
  if (2 * leaning >= cards.size()) faults.push_back("most cards lean");
  return faults;
}

Faults faultsIn(const Room& room, const Cards& cards) {
  Faults faults;
  for (int card = 0; card < static_cast<int>(cards.size()); ++card) {
    const Outline outline = outlineOf(cards[card]);
    // The part on the screen must be the whole card, but for rounding.
    if (table::commonArea(outline, table::outlineOf(room.screen)) < table::Card.area() - Nothing)
      faults.push_back(nameOf(card) + " leaves the screen");
    for (const Room::Obstacle& obstacle : room.obstacles) {
      if (table::commonArea(outline, table::outlineOf(obstacle.box)) > Nothing)
        faults.push_back(nameOf(card) + " reaches " + obstacle.name);
    }
    const Outline rank = table::outlineOf(RankAndSuit, cards[card]);
    // The note matters only for cards that can be taken now; the messages below are checked for
    // every card.
    if (cards[card].covers.empty() && !cards[card].isLocked &&
        table::commonArea(rank, table::outlineOf(room.note)) > Nothing)
      faults.push_back(nameOf(card) + " is free under the challenge's note");
    if (table::commonArea(rank, table::outlineOf(room.messages)) > Nothing)
      faults.push_back(nameOf(card) + " has its rank under the messages at the top");
  }
  return faults;
}

}  // namespace sight
