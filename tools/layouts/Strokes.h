#pragma once

#include <vector>

struct Point {
  double x = 0, y = 0;
};

// A point of a stroke and the way that the stroke goes there, in degrees (0: to the right, clockwise).
struct StrokePoint {
  Point at;
  double direction = 0;
};

// Fine polylines for the shapes that cards are laid along.
namespace strokes {

std::vector<Point> curve(const std::vector<Point>& through, bool isClosed);
// Angles in degrees: 0 is up, clockwise. The radius goes from the first to the second.
std::vector<Point> spiral(Point centre, Point fromRadius, Point toRadius, double fromAngle, double toAngle);
std::vector<Point> star(Point centre, double outer, double inner, int points, double angle);
std::vector<Point> flower(Point centre, double radius, double depth, int petals, double angle);

// That many points, equally far apart. A closed stroke's last point is not its first one again.
std::vector<StrokePoint> spread(const std::vector<Point>& stroke, int count, bool isClosed);

}  // namespace strokes
