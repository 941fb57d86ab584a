#include "Transforms.h"

#include <cmath>
#include <numbers>

double transforms::upright(double degrees) {
  const double turned = std::remainder(degrees, 180);
  return turned <= -90 ? turned + 180 : turned;
}

void transforms::mirror(std::vector<FigureCard>& cards, double axis) {
  constexpr double OnAxis = 0.3;
  const std::size_t count = cards.size();
  for (std::size_t i = 0; i < count; ++i) {
    FigureCard card = cards[i];
    if (std::abs(card.x - axis) < OnAxis) continue;
    card.x = 2 * axis - card.x;
    card.rotation = -card.rotation;
    cards.push_back(card);
  }
}

void transforms::spin(std::vector<FigureCard>& cards, int count, Point centre) {
  const std::size_t before = cards.size();
  for (int turn = 1; turn < count; ++turn) {
    const double degrees = 360.0 * turn / count;
    const double angle = degrees * std::numbers::pi / 180;
    for (std::size_t i = 0; i < before; ++i) {
      FigureCard card = cards[i];
      const double x = card.x - centre.x, y = card.y - centre.y;
      card.x = centre.x + x * std::cos(angle) - y * std::sin(angle);
      card.y = centre.y + x * std::sin(angle) + y * std::cos(angle);
      card.rotation = upright(card.rotation + degrees);
      cards.push_back(card);
    }
  }
}

void transforms::copy(std::vector<FigureCard>& cards, const std::vector<Point>& steps) {
  const std::size_t count = cards.size();
  for (const Point step : steps) {
    for (std::size_t i = 0; i < count; ++i) {
      FigureCard card = cards[i];
      card.x += step.x;
      card.y += step.y;
      cards.push_back(card);
    }
  }
}

void transforms::size(std::vector<FigureCard>& cards, double across, double down) {
  for (FigureCard& card : cards) {
    card.x = grid::Middle.x + (card.x - grid::Middle.x) * across;
    card.y = grid::Middle.y + (card.y - grid::Middle.y) * down;
  }
}
