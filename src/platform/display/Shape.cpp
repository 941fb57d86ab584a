/*
 * Keeps a list of filled and stroked pieces and answers from it what to draw, which points are
 * covered and how far the shape reaches. Pieces are painted in the order they were added, so later
 * ones lie on top. Each gets a cairo path first, which is then filled with a colour, a gradient or
 * a picture, or stroked. Areas are stored with sizes that aren't negative, except for lines. Hit
 * tests and bounds are computed apart from the drawing and must keep matching it.
 */
#include "platform/display/Shape.h"

#include <algorithm>
#include <cmath>

#include "platform/display/Canvas.h"
#include "platform/display/Stamp.h"

namespace {

// An ellipse that fills the box, from the right clockwise.
void addEllipse(cairo_t* context, const Rect& box) {
  // The scale turns a unit circle into the ellipse. The restore undoes the matrix but not the
  // path, whose points cairo has already transformed. The box must not be empty, as cairo takes a
  // scale by 0 for an error.
  cairo_save(context);
  cairo_translate(context, box.x + box.width / 2, box.y + box.height / 2);
  cairo_scale(context, box.width / 2, box.height / 2);
  cairo_new_sub_path(context);
  cairo_arc(context, 0, 0, 1, 0, 2 * M_PI);
  cairo_close_path(context);
  cairo_restore(context);
}

void addRoundedRectangle(cairo_t* context, const Rect& box, double cornerWidth, double cornerHeight) {
  const auto corner = [&](double x, double y, double fromDegrees) {
    cairo_save(context);
    cairo_translate(context, x, y);
    cairo_scale(context, cornerWidth / 2, cornerHeight / 2);
    // cairo_arc joins its start to the current point with a straight line, so the four corners in
    // clockwise order also make the sides.
    cairo_arc(context, 0, 0, 1, fromDegrees * M_PI / 180, (fromDegrees + 90) * M_PI / 180);
    cairo_restore(context);
  };
  const double rx = cornerWidth / 2, ry = cornerHeight / 2;
  cairo_new_sub_path(context);
  corner(box.right() - rx, box.y + ry, -90);
  corner(box.right() - rx, box.bottom() - ry, 0);
  corner(box.x + rx, box.bottom() - ry, 90);
  corner(box.x + rx, box.y + ry, 180);
  cairo_close_path(context);
}

bool insideEllipse(const Rect& box, Point p) {
  if (box.empty()) return false;
  const double dx = (p.x - box.x - box.width / 2) / (box.width / 2);
  const double dy = (p.y - box.y - box.height / 2) / (box.height / 2);
  return dx * dx + dy * dy <= 1;
}

bool insideRoundedRectangle(const Rect& box, double cornerWidth, double cornerHeight, Point p) {
  if (!box.contains(p.x, p.y)) return false;
  // Folds the point into one corner by its distances to the nearest edges. With corners of 20 by
  // 20, a point 3 and 4 away from the edges gives 0.49 + 0.36 = 0.85 and lies inside; 1 and 2 give
  // 0.81 + 0.64 = 1.45 and lie outside.
  const double fromSide = std::min(p.x - box.x, box.right() - p.x);
  const double fromEnd = std::min(p.y - box.y, box.bottom() - p.y);
  if (fromSide >= cornerWidth / 2 || fromEnd >= cornerHeight / 2) return true;
  return insideEllipse({0, 0, cornerWidth, cornerHeight}, {fromSide, fromEnd});
}

double distanceToLine(Point from, Point to, Point p) {
  const double dx = to.x - from.x, dy = to.y - from.y;
  // The square of the length. The point's foot on the line is then 0 at the start and 1 at the
  // end; the clamp beyond them gives round ends, and a line without length counts as a dot.
  const double length = dx * dx + dy * dy;
  const double along =
      length == 0 ? 0 : std::clamp(((p.x - from.x) * dx + (p.y - from.y) * dy) / length, 0.0, 1.0);
  return std::hypot(p.x - from.x - along * dx, p.y - from.y - along * dy);
}

Rect grown(const Rect& r, double by) {
  return {r.x - by, r.y - by, r.width + 2 * by, r.height + 2 * by};
}

// Negative sizes run to the left and upwards.
Rect upright(const Rect& r) {
  return {std::min(r.x, r.right()), std::min(r.y, r.bottom()), std::abs(r.width), std::abs(r.height)};
}

}  // namespace

void Shape::clear() {
  _pieces.clear();
  // Tells a cleared and refilled shape from the old one in addToStamp(), even with as many pieces
  // as before.
  ++_timesCleared;
}

void Shape::rectangle(const Rect& area, const Fill& fill) {
  _pieces.push_back({Piece::Kind::Rectangle, upright(area), 0, 0, fill, {}});
}

void Shape::roundedRectangle(const Rect& area, double cornerWidth, double cornerHeight, const Fill& fill) {
  const Rect box = upright(area);
  // Corners are at most as large as the box. Without a width or height they make a plain
  // rectangle, since addRoundedRectangle() would scale by 0.
  const double width = std::min(cornerWidth, box.width), height = std::min(cornerHeight, box.height);
  const auto kind = width > 0 && height > 0 ? Piece::Kind::RoundedRectangle : Piece::Kind::Rectangle;
  _pieces.push_back({kind, box, width, height, fill, {}});
}

void Shape::circle(Point center, double radius, const Fill& fill) {
  ellipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, fill);
}

void Shape::ellipse(const Rect& area, const Fill& fill) {
  _pieces.push_back({Piece::Kind::Ellipse, upright(area), 0, 0, fill, {}});
}

void Shape::line(Point from, Point to, const Stroke& stroke) {
  // Not made upright: the signs say which diagonal of the box the line takes.
  _pieces.push_back({Piece::Kind::Line, {from.x, from.y, to.x - from.x, to.y - from.y}, 0, 0, {}, stroke});
}

void Shape::outline(const Rect& area, const Stroke& stroke) {
  _pieces.push_back({Piece::Kind::Outline, upright(area), 0, 0, {}, stroke});
}

bool Shape::Piece::covers(Point p) const {
  switch (kind) {
    case Kind::Rectangle:
      return area.contains(p.x, p.y);
    case Kind::RoundedRectangle:
      return insideRoundedRectangle(area, cornerWidth, cornerHeight, p);
    case Kind::Ellipse:
      return insideEllipse(area, p);
    case Kind::Line:
      return distanceToLine({area.x, area.y}, {area.right(), area.bottom()}, p) <= stroke.thickness / 2;
    case Kind::Outline:
      // A band of half the thickness on both sides of the edge; the area within it doesn't count.
      return grown(area, stroke.thickness / 2).contains(p.x, p.y) &&
             !grown(area, -stroke.thickness / 2).contains(p.x, p.y);
  }
  return false;
}

bool Shape::covers(Point local) const {
  return std::any_of(_pieces.begin(), _pieces.end(), [&](const Piece& piece) { return piece.covers(local); });
}

Rect Shape::contentBounds() const {
  Rect bounds;
  for (const Piece& piece : _pieces) {
    const bool drawnLine = piece.kind == Piece::Kind::Line || piece.kind == Piece::Kind::Outline;
    // Half the thickness of a line lies outside its area.
    bounds = bounds.united(drawnLine ? grown(upright(piece.area), piece.stroke.thickness / 2) : piece.area);
  }
  return bounds;
}

void Shape::drawContent(Canvas& canvas) {
  for (const Piece& piece : _pieces) {
    if (piece.kind == Piece::Kind::Line || piece.kind == Piece::Kind::Outline) {
      drawStroke(canvas, piece);
    } else if (piece.fill.picture) {
      // The picture's colours go through the colour transform as one group.
      canvas.drawGroup(piece.area, [&](cairo_t* context) {
        addPath(context, piece);
        fillWithPicture(context, piece.fill);
      });
    } else {
      addPath(canvas.context(), piece);
      fillWithColor(canvas, piece);
    }
  }
}

std::shared_ptr<DisplayObject> Shape::stillContent() const {
  auto copy = std::make_shared<Shape>();
  copy->_pieces = _pieces;
  return copy;
}

bool Shape::isPlainRectangle() const {
  if (_pieces.size() != 1) return false;
  const Piece& only = _pieces.front();
  return only.kind == Piece::Kind::Rectangle && !only.fill.gradient && !only.fill.picture;
}

void Shape::addToStamp(Stamp& stamp) const {
  // Pieces are only appended or all cleared, so these two numbers are enough to tell one state of
  // the list from another. A picture can change while its piece stays, so it adds its own number.
  stamp.add(_timesCleared, _pieces.size());
  for (const Piece& piece : _pieces) {
    if (piece.fill.picture) stamp.add(piece.fill.picture->changes());
  }
}

void Shape::addPath(cairo_t* context, const Piece& piece) {
  const Rect& box = piece.area;
  cairo_new_path(context);
  // An empty box leaves an empty path, and the fill that follows paints nothing.
  if (box.empty()) return;
  switch (piece.kind) {
    case Piece::Kind::RoundedRectangle:
      return addRoundedRectangle(context, box, piece.cornerWidth, piece.cornerHeight);
    case Piece::Kind::Ellipse:
      return addEllipse(context, box);
    default:
      return cairo_rectangle(context, box.x, box.y, box.width, box.height);
  }
}

void Shape::fillWithColor(Canvas& canvas, const Piece& piece) {
  const Fill& fill = piece.fill;
  if (!fill.gradient) {
    canvas.setColor(fill.color, fill.alpha);
    cairo_fill(canvas.context());
    return;
  }
  const Canvas::Color top = canvas.color(fill.color, fill.alpha);
  const Canvas::Color bottom = canvas.color(fill.bottomColor, fill.bottomAlpha);
  // Runs straight down over the height of the piece, as both ends have the same x.
  cairo_pattern_t* const gradient = cairo_pattern_create_linear(0, piece.area.y, 0, piece.area.bottom());
  cairo_pattern_add_color_stop_rgba(gradient, 0, top.red, top.green, top.blue, top.alpha);
  cairo_pattern_add_color_stop_rgba(gradient, 1, bottom.red, bottom.green, bottom.blue, bottom.alpha);
  cairo_set_source(canvas.context(), gradient);
  cairo_fill(canvas.context());
  cairo_pattern_destroy(gradient);
}

void Shape::fillWithPicture(cairo_t* context, const Fill& fill) {
  // Cairo wants the way from the shape to the picture, the reverse of pictureMatrix. It refuses a
  // matrix with determinant 0, and the error would stay with the context.
  const Matrix toPicture = fill.pictureMatrix.inverse();
  if (toPicture.determinant() == 0) return;
  const Bitmap& bitmap = *fill.picture;
  // Uses the bitmap's own pixels without a copy. As a source they are only read, which the
  // const_cast relies on.
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(
      reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(bitmap.data())), CAIRO_FORMAT_ARGB32,
      bitmap.width(), bitmap.height(), bitmap.strideBytes());
  cairo_pattern_t* const pattern = cairo_pattern_create_for_surface(surface);
  const cairo_matrix_t matrix{toPicture.a, toPicture.b, toPicture.c, toPicture.d, toPicture.tx, toPicture.ty};
  cairo_pattern_set_matrix(pattern, &matrix);
  cairo_pattern_set_filter(pattern, fill.smooth ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST);
  cairo_pattern_set_extend(pattern, fill.repeat ? CAIRO_EXTEND_REPEAT : CAIRO_EXTEND_PAD);
  cairo_set_source(context, pattern);
  cairo_fill(context);
  cairo_pattern_destroy(pattern);
  cairo_surface_destroy(surface);
}

void Shape::drawStroke(Canvas& canvas, const Piece& piece) {
  cairo_t* const context = canvas.context();
  cairo_new_path(context);
  if (piece.kind == Piece::Kind::Line) {
    cairo_move_to(context, piece.area.x, piece.area.y);
    cairo_line_to(context, piece.area.right(), piece.area.bottom());
  } else {
    cairo_rectangle(context, piece.area.x, piece.area.y, piece.area.width, piece.area.height);
  }
  canvas.setColor(piece.stroke.color, piece.stroke.alpha);
  cairo_set_line_width(context, piece.stroke.thickness);
  // Round ends match the hit test by distance, and a line without length becomes a dot. Miter
  // joins keep the corners of outlines square, as covers() takes them.
  cairo_set_line_cap(context, CAIRO_LINE_CAP_ROUND);
  cairo_set_line_join(context, CAIRO_LINE_JOIN_MITER);
  cairo_stroke(context);
}
