/*
 * Decides the order of a figure's cards from bottom to top. The order in the list is what counts
 * in the end, as layOut lets later cards cover earlier ones; heights only serve to sort it. Both
 * loosen and thicken set heights and finish with sortByHeight, after which card numbers taken
 * before are no longer valid.
 */
#include "Layers.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "Tableau.h"

namespace {

// Mirrored cards count as equal.
double fromAxis(const FigureCard& card) {
  // Rounded to tenths of a grid step, so that tiny differences between mirrored cards don't decide
  // the order.
  return std::round(10 * std::abs(card.x - grid::Columns / 2));
}

}  // namespace

void sortByHeight(Figure& figure) {
  std::stable_sort(figure.cards.begin(), figure.cards.end(),
                   [](const FigureCard& a, const FigureCard& b) { return a.height < b.height; });
}

// The lowest cards on the screen come on top, where they hide the least of the others' ranks. Each layer
// takes all that do not touch each other.
void loosen(Figure& figure) {
  const auto placed = layOut(figure);
  std::vector<int> waiting(placed.size());
  std::iota(waiting.begin(), waiting.end(), 0);
  const auto lowestFirst = [&](int a, int b) {
    const FigureCard &first = figure.cards[a], &second = figure.cards[b];
    if (std::abs(first.y - second.y) > 0.05) return std::round(first.y * 10) > std::round(second.y * 10);
    return fromAxis(first) > fromAxis(second);
  };
  std::stable_sort(waiting.begin(), waiting.end(), lowestFirst);
  // The first waiting card always finds `taken` empty and goes in, so each round shortens the list
  // and the loop ends. Layers get the heights 0, -1, -2 and so on.
  for (int layer = 0; !waiting.empty(); ++layer) {
    std::vector<int> taken, left;
    for (const int card : waiting) {
      const bool touches = std::any_of(taken.begin(), taken.end(),
                                       [&](int other) { return overlap(placed[card], placed[other]); });
      (touches ? left : taken).push_back(card);
    }
    for (const int card : taken) figure.cards[card].height = -layer;
    waiting = left;
  }
  sortByHeight(figure);
}

void thicken(Figure& figure, int count, Point step) {
  const auto placed = layOut(figure);
  std::vector<int> freeCards;
  for (std::size_t i = 0; i < placed.size(); ++i)
    if (placed[i].covers.empty() && !placed[i].source.lock) freeCards.push_back(static_cast<int>(i));
  std::stable_sort(freeCards.begin(), freeCards.end(),
                   [&](int a, int b) { return fromAxis(figure.cards[a]) < fromAxis(figure.cards[b]); });
  // Places in the list stand for heights from here on.
  for (std::size_t i = 0; i < placed.size(); ++i) figure.cards[i].height = static_cast<double>(i);
  int missing = count - static_cast<int>(placed.size());
  // Each round puts one card under every free one, nearest to the axis first. With 5 missing and 3
  // free cards, the second round serves only the first two.
  for (int depth = 1; missing > 0; ++depth) {
    for (const int above : freeCards) {
      if (missing-- <= 0) break;
      FigureCard card;
      card.x = figure.cards[above].x + step.x * depth;
      card.y = figure.cards[above].y + step.y * depth;
      card.rotation = figure.cards[above].rotation;
      // Slots the card in right below its free one: under card 7, depth 2 gives 6.98, still above
      // card 6. This holds for depths below 100.
      card.height = figure.cards[above].height - 0.01 * depth;
      figure.cards.push_back(card);
    }
  }
  sortByHeight(figure);
}
