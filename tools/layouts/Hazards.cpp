/*
 * Gives cards of a finished figure a hazard's type or a lock. addHazards lays the figure out once,
 * and the helpers then choose by how the placed cards lie. placed[i] and figure.cards[i] are the
 * same card, so nothing here may reorder the list. Only plain cards are chosen, which keeps a
 * later step from overwriting an earlier one.
 */
#include "Hazards.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <vector>

#include "Tableau.h"
#include "game/core/settings/HazardKind.h"

namespace {

using Test = std::function<bool(const sight::Card&)>;

bool isPlain(const FigureCard& card) {
  return card.type == "N" && !card.lock && card.value == 0;
}

// Plain cards that pass the test, the lowest on the screen first, mirrored ones side by side.
std::vector<int> plainCards(const Figure& figure, const sight::Cards& placed, const Test& test) {
  std::vector<int> found;
  for (std::size_t i = 0; i < placed.size(); ++i)
    if (isPlain(figure.cards[i]) && test(placed[i])) found.push_back(static_cast<int>(i));
  // Rows are ten units high: y 448 and 452 both round to 45 and count as one row. The minus puts
  // the larger y first.
  const auto key = [&](int i) {
    return std::pair(-std::round(placed[i].y / 10), std::round(std::abs(figure.cards[i].x)));
  };
  std::stable_sort(found.begin(), found.end(), [&](int a, int b) { return key(a) < key(b); });
  return found;
}

bool isFree(const sight::Card& card) {
  return card.covers.empty();
}

void makeFirst(Figure& figure, const std::vector<int>& cards, int count, std::string_view type) {
  for (int i = 0; i < count && i < static_cast<int>(cards.size()); ++i) figure.cards[cards[i]].type = type;
}

// The highest free cards on the screen: everybody sees that they are locked.
void lockHighest(Figure& figure, const sight::Cards& placed, int count, char lock) {
  const auto cards = plainCards(figure, placed, isFree);
  // The list starts with the lowest card, so the highest are taken from its end.
  for (int i = 0; i < count && i < static_cast<int>(cards.size()); ++i)
    figure.cards[cards[cards.size() - 1 - i]].lock = lock;
}

// Looks up through the whole pile, not just at the next card. The recursion ends because layOut
// lists only higher numbers as covers.
bool liesUnderLock(const Figure& figure, const sight::Cards& placed, const sight::Card& card) {
  return std::ranges::any_of(card.covers, [&](int above) {
    return figure.cards[above].lock || liesUnderLock(figure, placed, placed[above]);
  });
}

// Right under a free card and under no locked one, where its upper third shows. A figure may have placed it.
void hideWedge(Figure& figure, const sight::Cards& placed) {
  if (std::ranges::any_of(figure.cards, [](const auto& card) { return card.type == "D"; })) return;
  constexpr double ThirdOfCard = 42;
  // A centre at least 42 units above those of all covering cards leaves about a third of the 128
  // units of height in sight.
  const Test isReachable = [&](const sight::Card& card) {
    return std::ranges::any_of(card.covers, [&](int above) { return isFree(placed[above]); }) &&
           std::ranges::all_of(card.covers,
                               [&](int above) { return placed[above].y - card.y >= ThirdOfCard; }) &&
           !liesUnderLock(figure, placed, card);
  };
  auto cards = plainCards(figure, placed, isReachable);
  if (cards.empty()) cards = plainCards(figure, placed, isFree);
  makeFirst(figure, cards, 1, "D");
}

// What lies under locked cards has a back of sand, too.
void spreadSand(Figure& figure, const sight::Cards& placed) {
  for (std::size_t i = 0; i < placed.size(); ++i) {
    const bool isUnderSand = std::any_of(placed[i].covers.begin(), placed[i].covers.end(),
                                         [&](int above) { return figure.cards[above].lock == 'D'; });
    if (isUnderSand && isPlain(figure.cards[i])) figure.cards[i].type = "S";
  }
}

}  // namespace

bool isHazard(const std::string& kind) {
  return kind == "sand" || std::ranges::find(AllHazards, kind, &HazardTraits::name) != AllHazards.end();
}

void addHazards(Figure& figure, const std::string& kind, int count, int locked) {
  const auto placed = layOut(figure);
  if (kind == "sand") {
    // For sand, `count` is the number to lock. Locks come first because hideWedge avoids cards
    // under them; spreadSand comes last because its cards are no longer plain, and the wedge needs
    // a plain one.
    lockHighest(figure, placed, count, 'D');
    hideWedge(figure, placed);
    spreadSand(figure, placed);
    return;
  }
  // The kind must be one that isHazard accepts, since the entry found is used at once.
  const auto hazard = std::ranges::find(AllHazards, kind, &HazardTraits::name);
  // Water cards get their type first, so lockHighest no longer finds them plain.
  makeFirst(figure, plainCards(figure, placed, isFree), count, hazard->layoutType);
  if (hazard->kind == HazardKind::WATER) lockHighest(figure, placed, locked, 'W');
}
