/*
 * Turns the text of SVG path data into calls on a cairo context. PathReader consumes the text from
 * the front, one command with its arguments at a time, and carries the current point, the
 * subpath's start and the last control point from step to step, as relative and smooth commands
 * depend on them. Arguments are read in full before cairo is called, so a broken command adds
 * nothing, while what came before it stays.
 */
#include "platform/display/SvgPath.h"

#include <array>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>

#include "platform/core/Geometry.h"

namespace {

struct Arc {
  double radiusX, radiusY, turnDegrees;
  bool large, clockwise;
};

// Through the ellipse's centre, as the SVG standard's appendix on arcs has it.
void arcTo(cairo_t* context, Point from, Point to, Arc arc) {
  double rx = std::abs(arc.radiusX), ry = std::abs(arc.radiusY);
  if (rx == 0 || ry == 0) return cairo_line_to(context, to.x, to.y);
  // Without a way to go, `distance` below would be 0 and couldn't be divided by.
  if (from == to) return;
  const Matrix upright = Matrix::rotation(-arc.turnDegrees);
  // Turned upright and divided by the radii, the ellipse is the unit circle; seen from the middle
  // of the way, `from` is (x, y) and `to` its opposite.
  const Point half = upright.applyVector({(from.x - to.x) / 2, (from.y - to.y) / 2});
  const double reach = std::hypot(half.x / rx, half.y / ry);
  if (reach > 1) rx *= reach, ry *= reach;  // the ellipse is too small for the way
  const double x = half.x / rx, y = half.y / ry, distance = x * x + y * y;
  // From (10, 0) to (0, 10) with radii 10, clockwise and not large: x = 0.5, y = -0.5, offset = 1,
  // the centre is (-0.5, -0.5), the angles are 0 and 90 degrees, and `middle` leads back to (0,
  // 0). For an enlarged ellipse, max keeps rounding from giving the root of a negative number.
  const double offset = std::sqrt(std::max(0.0, 1 / distance - 1)) * (arc.large == arc.clockwise ? -1 : 1);
  const Point center{offset * y, -offset * x};  // on the unit circle
  const double begin = std::atan2(y - center.y, x - center.x), end = std::atan2(-y - center.y, -x - center.x);

  const Point middle = Matrix::rotation(arc.turnDegrees).applyVector({center.x * rx, center.y * ry});
  // cairo transforms points as they are added, so the ellipse keeps its shape after the restore,
  // and later commands and the pen aren't distorted.
  cairo_save(context);
  cairo_translate(context, middle.x + (from.x + to.x) / 2, middle.y + (from.y + to.y) / 2);
  cairo_rotate(context, arc.turnDegrees * M_PI / 180);
  cairo_scale(context, rx, ry);
  (arc.clockwise ? cairo_arc : cairo_arc_negative)(context, 0, 0, 1, begin, end);
  cairo_restore(context);
}

class PathReader {
 public:
  PathReader(cairo_t* context, std::string_view data) : _context(context), _rest(data) {}

  void run() {
    char command = 0;
    while (true) {
      skipSeparators();
      if (_rest.empty()) return;
      if (std::isalpha(static_cast<unsigned char>(_rest[0]))) {
        command = _rest[0];
        _rest.remove_prefix(1);
      }
      if (!command || !step(command)) return;
      // Further pairs after a move are lines.
      if (command == 'M') command = 'L';
      if (command == 'm') command = 'l';
      // Closing reads no arguments, so keeping the command would loop for ever on "z 5"; without
      // one, the run ends there.
      if (command == 'z' || command == 'Z') command = 0;
    }
  }

 private:
  void skipSeparators() {
    const std::size_t next = _rest.find_first_not_of(" \t\r\n,");
    _rest.remove_prefix(std::min(next, _rest.size()));
  }

  bool number(double& value) {
    skipSeparators();
    // from_chars refuses a plus. It stops where a number ends, so "10-5" gives 10 and -5.
    if (_rest.starts_with('+')) _rest.remove_prefix(1);
    const auto read = std::from_chars(_rest.data(), _rest.data() + _rest.size(), value);
    if (read.ec != std::errc()) return false;
    _rest.remove_prefix(static_cast<std::size_t>(read.ptr - _rest.data()));
    return true;
  }
  // Flags may stand together without a space.
  bool flag(bool& value) {
    // In "0110" the flags are 0 and 1 and the next coordinate is 10; number() would take all the
    // digits at once.
    skipSeparators();
    if (!_rest.starts_with('0') && !_rest.starts_with('1')) return false;
    value = _rest[0] == '1';
    _rest.remove_prefix(1);
    return true;
  }
  bool point(Point& value, bool relative) {
    if (!number(value.x) || !number(value.y)) return false;
    // `_at` moves only at the end of step(), so all points of a relative curve count from the
    // curve's start.
    if (relative) value = {value.x + _at.x, value.y + _at.y};
    return true;
  }
  Point mirrored(const std::optional<Point>& control) const {
    return control ? Point{2 * _at.x - control->x, 2 * _at.y - control->y} : _at;
  }

  bool step(char command) {
    const bool relative = std::islower(static_cast<unsigned char>(command)) != 0;
    std::optional<Point> cubic, quadratic;  // the control points that a smooth follower mirrors
    Point to = _at, first, second;
    switch (std::toupper(static_cast<unsigned char>(command))) {
      case 'M':
        if (!point(to, relative)) return false;
        cairo_move_to(_context, to.x, to.y);
        _begin = to;
        break;
      case 'L':
        if (!point(to, relative)) return false;
        cairo_line_to(_context, to.x, to.y);
        break;
      case 'H':
        if (!number(to.x)) return false;
        if (relative) to.x += _at.x;
        cairo_line_to(_context, to.x, to.y);
        break;
      case 'V':
        if (!number(to.y)) return false;
        if (relative) to.y += _at.y;
        cairo_line_to(_context, to.x, to.y);
        break;
      case 'C':
        if (!point(first, relative) || !point(second, relative) || !point(to, relative)) return false;
        curve(first, second, to);
        cubic = second;
        break;
      case 'S':
        if (!point(second, relative) || !point(to, relative)) return false;
        curve(mirrored(_cubic), second, to);
        cubic = second;
        break;
      case 'Q':
        if (!point(first, relative) || !point(to, relative)) return false;
        quadraticCurve(first, to);
        quadratic = first;
        break;
      case 'T':
        if (!point(to, relative)) return false;
        quadratic = mirrored(_quadratic);
        quadraticCurve(*quadratic, to);
        break;
      case 'A': {
        Arc arc{};
        if (!number(arc.radiusX) || !number(arc.radiusY) || !number(arc.turnDegrees) || !flag(arc.large) ||
            !flag(arc.clockwise) || !point(to, relative))
          return false;
        arcTo(_context, _at, to, arc);
        break;
      }
      case 'Z':
        cairo_close_path(_context);
        to = _begin;
        break;
      default:
        return false;
    }
    // A command that leaves `cubic` or `quadratic` empty clears the old point, so a smooth curve
    // mirrors only a control point of its own kind from the command just before.
    _at = to;
    _cubic = cubic;
    _quadratic = quadratic;
    return true;
  }

  void curve(Point first, Point second, Point to) {
    cairo_curve_to(_context, first.x, first.y, second.x, second.y, to.x, to.y);
  }
  void quadraticCurve(Point control, Point to) {
    // The cubic's control points lie two thirds of the way from each end to the single one: (0,
    // 0), (3, 3), (6, 0) gives (2, 2) and (4, 2).
    const auto towards = [&](Point end) {
      return Point{end.x + (control.x - end.x) * 2 / 3, end.y + (control.y - end.y) * 2 / 3};
    };
    curve(towards(_at), towards(to), to);
  }

  cairo_t* _context;
  std::string_view _rest;
  Point _at, _begin;
  std::optional<Point> _cubic, _quadratic;
};

}  // namespace

void addSvgPath(cairo_t* context, std::string_view data) {
  PathReader(context, data).run();
}
