#pragma once

#include <algorithm>
#include <array>
#include <memory>

#include "platform/core/Geometry.h"

class VortTexture;

// The nine pieces of a picture that stretches in its middle while its edges keep their size. Scales count
// whole pictures; a negative one is the image's own affair, as is squeezing below the size of the edges.
class NineSlice {
 public:
  explicit NineSlice(const VortTexture& whole);

  // Lays the pieces out and answers what is left for the image's own scale.
  double stretchX(double scale) { return _columns.stretch(scale); }
  double stretchY(double scale) { return _rows.stretch(scale); }
  double scaleX() const { return _columns.scale(); }
  double scaleY() const { return _rows.scale(); }

  // Every piece that shows, with its transform into the whole picture.
  template <class Visit>
  void forEach(Visit visit) const {
    for (std::size_t row = 0; row < 3; ++row) {
      for (std::size_t column = 0; column < 3; ++column) {
        const auto& piece = _pieces[row * 3 + column];
        if (!piece || !_columns.shows(column) || !_rows.shows(row)) continue;
        visit(*piece, Matrix{_columns.pieceScale(column), 0, 0, _rows.pieceScale(row),
                             _columns.position(column), _rows.position(row)});
      }
    }
  }

 private:
  // One direction: first edge, middle, last edge; an edge may be missing.
  class Axis {
   public:
    Axis(double whole, double first, double middle, double last)
        : _whole(whole), _first(first), _middle(middle), _last(last), _stretch(middle) {}

    double stretch(double scale);
    double scale() const { return (_first + std::max(_stretch, 0.0) + _last) / _whole; }
    bool shows(std::size_t place) const { return place != 1 || (_stretch > 0 && _middle > 0); }
    double pieceScale(std::size_t place) const { return place == 1 ? _middleScale : 1; }
    double position(std::size_t place) const;

   private:
    double _whole, _first, _middle, _last;
    double _stretch;  // what the middle has to fill
    double _middleScale = 1;
  };

  std::array<std::shared_ptr<const VortTexture>, 9> _pieces;  // row by row
  Axis _columns, _rows;
};
