#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/display/Bitmap.h"
#include "platform/display/DisplayObject.h"

using cairo_t = struct _cairo;

// Fills and lines in own coordinates. Filled areas take the pointer, also with alpha 0.
class Shape : public DisplayObject {
 public:
  struct Stroke {
    double thickness = 1;
    std::uint32_t color = 0;
    double alpha = 1;
  };
  struct Fill {
    std::uint32_t color = 0;
    double alpha = 1;
    // With a second colour the fill runs from `color` (top) to it (bottom).
    std::uint32_t bottomColor = 0;
    double bottomAlpha = 1;
    bool gradient = false;
    std::shared_ptr<Bitmap> picture = {};  // in place of a colour
    Matrix pictureMatrix = {};
    bool repeat = true;
    bool smooth = false;
  };

  void clear();
  void rectangle(const Rect& area, const Fill& fill);
  // cornerWidth, cornerHeight: the whole ellipse of a corner.
  void roundedRectangle(const Rect& area, double cornerWidth, double cornerHeight, const Fill& fill);
  void circle(Point center, double radius, const Fill& fill);
  void ellipse(const Rect& area, const Fill& fill);
  void line(Point from, Point to, const Stroke& stroke);
  void outline(const Rect& area, const Stroke& stroke);

  bool isPlainRectangle() const;  // nothing but one rectangle of one colour

  bool covers(Point local) const override;
  void drawContent(Canvas& canvas) override;
  void addToStamp(Stamp& stamp) const override;

 protected:
  Rect contentBounds() const override;
  std::shared_ptr<DisplayObject> stillContent() const override;

 private:
  struct Piece {
    enum class Kind { Rectangle, RoundedRectangle, Ellipse, Line, Outline } kind;
    Rect area;  // a line runs from (x, y) by (width, height)
    double cornerWidth = 0, cornerHeight = 0;
    Fill fill;
    Stroke stroke;

    bool covers(Point p) const;
  };
  static void addPath(cairo_t* context, const Piece& piece);
  static void fillWithColor(Canvas& canvas, const Piece& piece);
  static void fillWithPicture(cairo_t* context, const Fill& fill);
  static void drawStroke(Canvas& canvas, const Piece& piece);

  std::vector<Piece> _pieces;
  int _timesCleared = 0;
};
