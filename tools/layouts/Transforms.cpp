/*
 * Edits a list of cards in place: mirror and copy append cards, while bend and wave shift and tip
 * those already there. Each call starts from what the one before it left, so bending and then
 * copying repeats an arch, while copying first bends everything around one pivot.
 */
#include "Transforms.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double DegreesPerRadian = 180 / std::numbers::pi;

}  // namespace

void transforms::mirror(std::vector<FigureCard>& cards) {
  constexpr double SamePlace = 0.05;
  const std::vector<FigureCard> before = cards;
  for (FigureCard card : before) {
    card.x = -card.x;
    card.rotation = -card.rotation;
    // Only the place counts, not the rotation. A card on the axis lands on itself and isn't
    // doubled.
    const auto liesThere = [&](const FigureCard& other) {
      return std::hypot(other.x - card.x, other.y - card.y) < SamePlace;
    };
    if (std::ranges::none_of(before, liesThere)) cards.push_back(card);
  }
}

void transforms::copy(std::vector<FigureCard>& cards, const std::vector<table::Spot>& steps) {
  // Taken before anything is added, so that each step shifts the original cards and not the copies
  // of an earlier step.
  const std::size_t count = cards.size();
  for (const table::Spot step : steps) {
    for (std::size_t i = 0; i < count; ++i) {
      FigureCard card = cards[i];
      card.x += step.x;
      card.y += step.y;
      cards.push_back(card);
    }
  }
}

void transforms::bend(std::vector<FigureCard>& cards, double radius) {
  if (cards.empty()) return;
  const auto [top, bottom] = std::ranges::minmax(cards, {}, &FigureCard::y);
  const double innerY = radius > 0 ? bottom.y : top.y;
  const double pivotY = innerY + radius + std::copysign(table::Card.bottom / GridStep / 2, radius);
  for (FigureCard& card : cards) {
    // x becomes the length of an arc at `radius` from the pivot: with a radius of 10, x = 5 turns
    // by 0.5 radians, about 28.6 degrees.
    const double degrees = card.x / radius * DegreesPerRadian;
    const table::Spot arm = table::turned({0, card.y - pivotY}, degrees);
    card.x = arm.x;
    card.y = pivotY + arm.y;
    card.rotation += degrees;
  }
}

void transforms::wave(std::vector<FigureCard>& cards, double height, double length) {
  constexpr double Tipping = 0.25;  // of the slope; more would push neighbours into each other
  const double perStep = 2 * std::numbers::pi / length;
  for (FigureCard& card : cards) {
    card.y -= height * std::cos(card.x * perStep);
    card.rotation += Tipping * std::atan(height * perStep * std::sin(card.x * perStep)) * DegreesPerRadian;
  }
}
