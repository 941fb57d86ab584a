/*
 * Turns boxes into four-cornered outlines on the table and measures how much two of them share.
 * commonArea cuts one outline along each edge of the other and adds up what is left. The signs in
 * sideOf rely on clockwise corners with y growing downwards, the order in which outlineOf makes
 * them.
 */
#include "Outline.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace table {

namespace {

using Polygon = std::vector<Spot>;

// Positive on the inner side of an outline's edge.
double sideOf(Spot from, Spot to, Spot spot) {
  // The cross product, which is also twice the area of the triangle of the three spots; commonArea
  // uses it for that.
  return (to.x - from.x) * (spot.y - from.y) - (to.y - from.y) * (spot.x - from.x);
}

Polygon cutAlong(const Polygon& polygon, Spot from, Spot to) {
  Polygon inner;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Spot a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    const double sideA = sideOf(from, to, a), sideB = sideOf(from, to, b);
    if (sideA >= 0) inner.push_back(a);
    if ((sideA >= 0) == (sideB >= 0)) continue;
    // The signs differ here, so the divisor is never zero. Sides 3 and -1 put the crossing at 0.75
    // of the way from a to b.
    const double way = sideA / (sideA - sideB);
    inner.push_back({std::lerp(a.x, b.x, way), std::lerp(a.y, b.y, way)});
  }
  return inner;
}

}  // namespace

Spot turned(Spot spot, double degrees) {
  const double angle = degrees * std::numbers::pi / 180;
  return {spot.x * std::cos(angle) - spot.y * std::sin(angle),
          spot.x * std::sin(angle) + spot.y * std::cos(angle)};
}

Outline outlineOf(const Box& box, const Pose& pose) {
  Outline outline = {
      {{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}}};
  for (Spot& corner : outline) {
    const Spot offset = turned(corner, pose.rotation);
    corner = {pose.x + offset.x, pose.y + offset.y};
  }
  return outline;
}

Box boundsOf(const Outline& outline) {
  const auto [left, right] = std::ranges::minmax(outline, {}, &Spot::x);
  const auto [top, bottom] = std::ranges::minmax(outline, {}, &Spot::y);
  return {left.x, top.y, right.x, bottom.y};
}

double commonArea(const Outline& a, const Outline& b) {
  const Box first = boundsOf(a), second = boundsOf(b);
  // Boxes that only touch share no area, and most of the cutting is spared for cards far apart.
  if (first.right <= second.left || second.right <= first.left || first.bottom <= second.top ||
      second.bottom <= first.top)
    return 0;
  Polygon common(a.begin(), a.end());
  for (std::size_t i = 0; i < b.size(); ++i) common = cutAlong(common, b[i], b[(i + 1) % b.size()]);
  double twice = 0;
  // Splits the rest into triangles that share its first corner. Fewer than three corners give 0.
  for (std::size_t i = 2; i < common.size(); ++i) twice += sideOf(common[0], common[i - 1], common[i]);
  return twice / 2;
}

}  // namespace table
