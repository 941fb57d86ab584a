/*
 * Draws shapes as fine polylines and then sets points along them at equal distances. The shape
 * functions only return corners, which may lie unevenly; spread measures the line and evens them
 * out. Closed shapes repeat their first point at the end, so that their last stretch is measured
 * too, and spread needs isClosed to leave that point out.
 */
#include "Strokes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double RadiansPerDegree = std::numbers::pi / 180;
constexpr int StepsPerSpan = 24;

// Separate radii for x and y make an ellipse. Sine for x and minus cosine for y put 0 degrees at
// the top, as y grows downwards.
Point onCircle(Point centre, Point radius, double angle) {
  return {centre.x + radius.x * std::sin(angle * RadiansPerDegree),
          centre.y - radius.y * std::cos(angle * RadiansPerDegree)};
}

double distance(Point a, Point b) {
  return std::hypot(b.x - a.x, b.y - a.y);
}

// A curve through b and c that knows their neighbours.
double between(double a, double b, double c, double d, double t) {
  return 0.5 *
         (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}

}  // namespace

std::vector<Point> strokes::curve(const std::vector<Point>& through, bool isClosed) {
  const int count = static_cast<int>(through.size());
  // The curve needs a neighbour beyond each end. A closed one wraps round, an open one uses its
  // end point twice. `through` must hold at least one point.
  const auto at = [&](int i) {
    return isClosed ? through[(i + count) % count] : through[std::clamp(i, 0, count - 1)];
  };
  std::vector<Point> line;
  const int spans = isClosed ? count : count - 1;
  for (int i = 0; i < spans; ++i) {
    // Stops short of t = 1, where the next span begins, so no point comes twice. The last one is
    // added after the loop: 3 points give 49 on an open curve and 73 on a closed one.
    for (int step = 0; step < StepsPerSpan; ++step) {
      const double t = static_cast<double>(step) / StepsPerSpan;
      const Point a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
      line.push_back({between(a.x, b.x, c.x, d.x, t), between(a.y, b.y, c.y, d.y, t)});
    }
  }
  line.push_back(at(spans));
  return line;
}

std::vector<Point> strokes::spiral(Point centre, Point fromRadius, Point toRadius, double fromAngle,
                                   double toAngle) {
  constexpr int Steps = 360;
  std::vector<Point> line;
  for (int i = 0; i <= Steps; ++i) {
    const double t = static_cast<double>(i) / Steps;
    const Point radius = {std::lerp(fromRadius.x, toRadius.x, t), std::lerp(fromRadius.y, toRadius.y, t)};
    line.push_back(onCircle(centre, radius, std::lerp(fromAngle, toAngle, t)));
  }
  return line;
}

std::vector<Point> strokes::star(Point centre, double outer, double inner, int points, double angle) {
  std::vector<Point> line;
  // Outer and inner corners take turns. Five points make steps of 36 degrees and 11 corners, the
  // last of them back on the first.
  for (int i = 0; i <= 2 * points; ++i) {
    const double radius = i % 2 ? inner : outer;
    line.push_back(onCircle(centre, {radius, radius}, angle + 180.0 * i / points));
  }
  return line;
}

std::vector<Point> strokes::flower(Point centre, double radius, double depth, int petals, double angle) {
  constexpr int Steps = 720;
  std::vector<Point> line;
  for (int i = 0; i <= Steps; ++i) {
    const double turn = 360.0 * i / Steps;
    // The radius swings between radius * (1 - depth) and radius * (1 + depth), once for each
    // petal, with the first tip at `angle`.
    const double here = radius * (1 + depth * std::cos(petals * turn * RadiansPerDegree));
    line.push_back(onCircle(centre, {here, here}, angle + turn));
  }
  return line;
}

std::vector<StrokePoint> strokes::spread(const std::vector<Point>& stroke, int count, bool isClosed) {
  double length = 0;
  for (std::size_t i = 1; i < stroke.size(); ++i) length += distance(stroke[i - 1], stroke[i]);
  // Over a length of 100, five points lie at 0, 25, 50, 75 and 100 if open, at 0, 20, 40, 60 and
  // 80 if closed. The lower limit of 1 keeps a single point from dividing by zero.
  const int gaps = isClosed ? count : std::max(count - 1, 1);

  std::vector<StrokePoint> points;
  double passed = 0;
  std::size_t i = 1;
  for (int n = 0; n < count; ++n) {
    const double wanted = length * n / gaps;
    // `wanted` only grows, so the search goes on from the segment of the point before. The small
    // margin keeps a point that falls on a corner in the segment that ends there, with its
    // direction. The stroke needs two points or more.
    while (i + 1 < stroke.size() && passed + distance(stroke[i - 1], stroke[i]) < wanted - 1e-9) {
      passed += distance(stroke[i - 1], stroke[i]);
      ++i;
    }
    const Point a = stroke[i - 1], b = stroke[i];
    const double t = distance(a, b) > 0 ? std::clamp((wanted - passed) / distance(a, b), 0.0, 1.0) : 0;
    const double direction = std::atan2(b.y - a.y, b.x - a.x) / RadiansPerDegree;
    points.push_back({{std::lerp(a.x, b.x, t), std::lerp(a.y, b.y, t)}, direction});
  }
  return points;
}
