/*
 * Plain values for positions, areas, transforms of the plane and colour changes. Operations return
 * new values and leave their operands alone. Both transforms chain with `then`, which applies the
 * left one first, so a node's own transform comes before its parent's.
 */
#pragma once

#include <algorithm>
#include <cmath>

struct Point {
  double x = 0;
  double y = 0;
  bool operator==(const Point&) const = default;
};

struct Rect {
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;

  double right() const { return x + width; }
  double bottom() const { return y + height; }
  bool empty() const { return width <= 0 || height <= 0; }
  // The right and bottom edges lie outside: from x 0 with width 10, 9.9 is in and 10 isn't.
  // Adjoining rectangles thus share no point.
  bool contains(double px, double py) const { return px >= x && py >= y && px < right() && py < bottom(); }

  Rect intersection(const Rect& other) const {
    const double left = std::max(x, other.x), top = std::max(y, other.y);
    const Rect common{left, top, std::min(right(), other.right()) - left,
                      std::min(bottom(), other.bottom()) - top};
    // Without overlap a size comes out zero or negative: 0 to 10 and 20 to 30 give left 20, width
    // -10. All such results become the same zero rectangle.
    return common.empty() ? Rect{} : common;
  }
  // The smallest rectangle around both; an empty one adds nothing.
  Rect united(const Rect& other) const {
    // Without these two checks an empty rectangle at 0, 0 would stretch the result to the origin.
    if (empty()) return other;
    if (other.empty()) return *this;
    const double left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
  }
  // Compares the fields exactly, so two empty rectangles at different places aren't equal.
  bool operator==(const Rect&) const = default;
};

// Transform of the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // Leaves out tx and ty: for distances and directions, which a shift doesn't change.
  Point applyVector(Point p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
  // The factor by which areas grow; negative when the transform mirrors, 0 when it flattens the
  // plane.
  double determinant() const { return a * d - b * c; }

  // This transform first, then `next`.
  Matrix then(const Matrix& next) const {
    // Order matters: scaling by 2, then moving by 5, takes x = 3 to 11; moving first takes it to
    // 16.
    return {next.a * a + next.c * b,
            next.b * a + next.d * b,
            next.a * c + next.c * d,
            next.b * c + next.d * d,
            next.a * tx + next.c * ty + next.tx,
            next.b * tx + next.d * ty + next.ty};
  }
  // Not invertible: the zero matrix.
  Matrix inverse() const {
    const double det = determinant();
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    // Scaling by 2 with tx = 10 has determinant 4 and gives scale 0.5 with tx = -5: x = 10 goes to
    // 30 and back to 10.
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
  }
  // The upright rectangle around the transformed one.
  Rect bounds(const Rect& r) const {
    // A turn can make any corner the outermost, so all four are needed. A 10 by 20 rectangle at
    // the origin, turned by 90 degrees, spans x from -20 to 0 and y from 0 to 10, but for
    // rounding.
    const Point p[] = {apply({r.x, r.y}), apply({r.right(), r.y}), apply({r.x, r.bottom()}),
                       apply({r.right(), r.bottom()})};
    const auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    const auto [top, bottom] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {left, top, right - left, bottom - top};
  }
  bool operator==(const Matrix&) const = default;

  static Matrix translation(double x, double y) { return {1, 0, 0, 1, x, y}; }
  static Matrix scaling(double x, double y) { return {x, 0, 0, y, 0, 0}; }
  static Matrix rotation(double degrees) {
    const double angle = degrees * M_PI / 180, cosine = std::cos(angle), sine = std::sin(angle);
    // Positive angles turn the x axis towards the y axis: 90 degrees takes (1, 0) to (0, 1), which
    // is clockwise where y grows downwards.
    return {cosine, sine, -sine, cosine, 0, 0};
  }
};

// colour' = colour * multiplier + offset; offsets in 0..255 units, multipliers may exceed 1.
struct ColorTransform {
  double redMultiplier = 1, greenMultiplier = 1, blueMultiplier = 1, alphaMultiplier = 1;
  double redOffset = 0, greenOffset = 0, blueOffset = 0, alphaOffset = 0;

  // This transform first, then `next` (the parent's).
  ColorTransform then(const ColorTransform& next) const {
    // The first offset is scaled by the next multiplier: 0.5 and 10, then 2 and 5, make 1 and 25.
    // Colour 100 becomes 125 either way. Nothing is clamped between the steps.
    return {redMultiplier * next.redMultiplier,
            greenMultiplier * next.greenMultiplier,
            blueMultiplier * next.blueMultiplier,
            alphaMultiplier * next.alphaMultiplier,
            redOffset * next.redMultiplier + next.redOffset,
            greenOffset * next.greenMultiplier + next.greenOffset,
            blueOffset * next.blueMultiplier + next.blueOffset,
            alphaOffset * next.alphaMultiplier + next.alphaOffset};
  }
  bool operator==(const ColorTransform&) const = default;
};
