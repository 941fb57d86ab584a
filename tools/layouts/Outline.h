#pragma once

#include <array>

// Plane geometry for cards that lie turned on the table. Units of the 1024 x 768 screen; y grows downwards.
namespace table {

struct Spot {
  double x = 0, y = 0;
};

struct Box {
  double left = 0, top = 0, right = 0, bottom = 0;
  double area() const { return (right - left) * (bottom - top); }
};

// Where a card lies: its centre, and degrees clockwise.
struct Pose {
  double x = 0, y = 0, rotation = 0;
};

using Outline = std::array<Spot, 4>;  // clockwise

constexpr Box Card = {-46, -64, 46, 64};  // seen from its centre

Spot turned(Spot spot, double degrees);
// Of a box that is drawn on a card with this pose; without one, of a box on the table.
Outline outlineOf(const Box& box, const Pose& pose = {});
Box boundsOf(const Outline& outline);
double commonArea(const Outline& a, const Outline& b);

}  // namespace table
