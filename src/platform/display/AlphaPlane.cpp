/*
 * Holds the alpha of a layer as floats and softens it by means over a box or an ellipse. blur()
 * works in passes, each along the rows and then along the columns; meanOfEllipse() adds up one
 * horizontal slice per row of the ellipse. Sizes and shifts may be fractions, and pixels partly
 * covered count by the part. What lies outside the plane counts as 0, so values fade towards the
 * edges.
 */
#include "platform/display/AlphaPlane.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/display/Layer.h"

namespace {

// An interval on the pixel grid, relative to the pixel that it gives the mean for: whole pixels from `first`
// to `last`, and parts of the two beside them.
struct Interval {
  int first;
  int last;
  float partBefore;
  float partAfter;

  // Pixel i reaches from i - 0.5 to i + 0.5. From -1 to 1, first and last are both 0 and each part
  // is 0.5: together a width of 2. The parts are computed from `first` and `last`, so those must
  // stay declared before them.
  Interval(double from, double to)
      : first(static_cast<int>(std::ceil(from + 0.5))),
        last(static_cast<int>(std::floor(to - 0.5))),
        partBefore(static_cast<float>(first - 0.5 - from)),
        partAfter(static_cast<float>(to - last - 0.5)) {}
};

// The window moves against the shift, which moves the picture along it: with side 1 and shift 1,
// each pixel takes the value of the one before it.
Interval boxInterval(double side, double shift) {
  return Interval(-side / 2 - shift, side / 2 - shift);
}

// The sum of a row up to any point of it, by its sums up to each pixel.
struct RowSum {
  int pixel;
  float part;

  // floor, not a cast, keeps the part between 0 and 1 for negative places too: -0.25 is pixel -1
  // and part 0.75.
  explicit RowSum(double place)
      : pixel(static_cast<int>(std::floor(place))), part(static_cast<float>(place - pixel)) {}
};

// The area of the upright slice from `from` to `to` of a circle of radius 1.
double circleSlice(double from, double to) {
  // The integral of 2 * sqrt(1 - t * t), the circle's width at height t. Clamping lets a slice
  // reach beyond the circle, where the root would be NaN; from -1 to 1 the result is pi.
  const auto integral = [](double t) {
    t = std::clamp(t, -1.0, 1.0);
    return t * std::sqrt(1 - t * t) + std::asin(t);
  };
  return integral(to) - integral(from);
}

// One row of an ellipse around a pixel, as an interval of the same area.
struct Slice {
  int row;
  RowSum from;
  RowSum to;
};

std::vector<Slice> ellipseSlices(double radiusX, double radiusY, double shiftX, double shiftY) {
  std::vector<Slice> slices;
  const int first = static_cast<int>(std::floor(-radiusY - shiftY + 0.5));
  const int last = static_cast<int>(std::ceil(radiusY - shiftY - 0.5));
  for (int row = first; row <= last; ++row) {
    const double top = (row - 0.5 + shiftY) / radiusY, bottom = (row + 0.5 + shiftY) / radiusY;
    // Scaled by both radii, the slice's area is in pixels, and as a row is 1 high, that area is
    // also its width. For radii of 1 the rows -1, 0 and 1 are about 0.61, 1.91 and 0.61 wide,
    // together pi.
    const double halfWidth = radiusX * radiusY * circleSlice(top, bottom) / 2;
    if (halfWidth <= 0) continue;
    // Places count from the left edge of the pixel, so its centre is at 0.5.
    slices.push_back({row, RowSum(0.5 - halfWidth - shiftX), RowSum(0.5 + halfWidth - shiftX)});
  }
  return slices;
}

std::size_t bytes(int width, int height) {
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * sizeof(float);
}

}  // namespace

AlphaPlane::AlphaPlane(Layer& layer)
    : _width(layer.area().width), _height(layer.area().height), _values(bytes(_width, _height)) {
  for (int y = 0; y < _height; ++y) {
    const std::uint32_t* const pixels = layer.row(y);
    float* const values = row(y);
    // Alpha is the top byte of a pixel and keeps its range of 0 to 255.
    for (int x = 0; x < _width; ++x) values[x] = static_cast<float>(static_cast<int>(pixels[x] >> 24));
  }
}

// The shift belongs to the first pass alone; repeated, it would add up. Boxes narrower than a
// pixel are widened to one, which leaves the values as they are when there is no shift.
void AlphaPlane::blur(double boxWidth, double boxHeight, int passes, double shiftX, double shiftY) {
  for (int pass = 0; pass < std::max(1, passes); ++pass) {
    blurRows(std::max(1.0, boxWidth), pass == 0 ? shiftX : 0);
    blurColumns(std::max(1.0, boxHeight), pass == 0 ? shiftY : 0);
  }
}

void AlphaPlane::blurRows(double side, double shift) {
  if (side == 1 && shift == 0) return;
  const Interval box = boxInterval(side, shift);
  // Zeros around the row spare the loop all bounds checks. A side of 3 without shift covers -1 to
  // 1 and needs two on each side: one for the box, one for the partly covered pixel next to it.
  const int before = std::max(0, 1 - box.first), after = std::max(0, box.last + 1);
  std::vector<float> padded(static_cast<std::size_t>(before + _width + after));
  const float scale = static_cast<float>(1 / side);

  for (int y = 0; y < _height; ++y) {
    float* const values = row(y);
    // The row is overwritten from left to right, while the sum still needs the old values.
    std::copy(values, values + _width, padded.begin() + before);
    const float* const source = padded.data() + before;
    const float* const leaving = source + box.first - 1;
    const float* const entering = source + box.last + 1;
    float sum = 0;
    for (int i = box.first; i <= box.last; ++i) sum += source[i];
    for (int x = 0; x < _width; ++x) {
      values[x] = (sum + box.partBefore * leaving[x] + box.partAfter * entering[x]) * scale;
      // Moves the window on by one pixel, at the same cost for every box size. `leaving` starts
      // one pixel before the box, hence x + 1 for the first whole pixel in it.
      sum += entering[x] - leaving[x + 1];
    }
  }
}

void AlphaPlane::blurColumns(double side, double shift) {
  if (side == 1 && shift == 0) return;
  const Interval box = boxInterval(side, shift);
  // Rows are still read after their result is known, so the results go to memory of their own.
  PixelMemory blurred(bytes(_width, _height));
  const std::vector<float> nothing(static_cast<std::size_t>(_width));
  const auto sourceRow = [&](int y) { return y < 0 || y >= _height ? nothing.data() : row(y); };
  const float scale = static_cast<float>(1 / side);

  // One running sum per column, so the plane is walked row by row and not column by column.
  std::vector<float> sums(static_cast<std::size_t>(_width));
  float* const sum = sums.data();
  for (int i = box.first; i <= box.last; ++i) {
    const float* const values = sourceRow(i);
    for (int x = 0; x < _width; ++x) sum[x] += values[x];
  }
  for (int y = 0; y < _height; ++y) {
    const float* const before = sourceRow(y + box.first - 1);
    // Unlike in blurRows, this is the first whole row of the box; the partly covered one is
    // `before`.
    const float* const leaving = sourceRow(y + box.first);
    const float* const entering = sourceRow(y + box.last + 1);
    float* const values = blurred.as<float>() + static_cast<std::ptrdiff_t>(y) * _width;
    for (int x = 0; x < _width; ++x) {
      values[x] = (sum[x] + box.partBefore * before[x] + box.partAfter * entering[x]) * scale;
      sum[x] += entering[x] - leaving[x];
    }
  }
  _values.swap(blurred);
}

// Both radii must be above 0, as they are divided by. The work per pixel grows with the rows of
// the ellipse, not with its area.
void AlphaPlane::meanOfEllipse(double radiusX, double radiusY, double shiftX, double shiftY) {
  // Sums of each row up to each pixel, with room at both sides for the widest slice.
  const int room = static_cast<int>(std::ceil(radiusX + std::abs(shiftX))) + 2;
  const int stride = _width + 2 * room + 1;
  const PixelMemory sums(bytes(stride, _height));
  const auto sumsOf = [&](int y) { return sums.as<float>() + static_cast<std::ptrdiff_t>(y) * stride; };
  for (int y = 0; y < _height; ++y) {
    const float* const values = row(y);
    float* const rowSums = sumsOf(y);
    // Entry room + k is the sum of the first k values: 10, 20 gives 0, 10, 30. Zeros before and
    // the full total behind let a slice hang over either edge.
    std::fill(rowSums, rowSums + room + 1, 0.0f);
    float sum = 0;
    for (int x = 0; x < _width; ++x) {
      sum += values[x];
      rowSums[room + x + 1] = sum;
    }
    std::fill(rowSums + room + _width + 1, rowSums + stride, sum);
  }

  const std::vector<Slice> slices = ellipseSlices(radiusX, radiusY, shiftX, shiftY);
  const float scale = static_cast<float>(1 / (M_PI * radiusX * radiusY));
  for (int y = 0; y < _height; ++y) {
    float* const values = row(y);
    std::fill(values, values + _width, 0.0f);
    for (const Slice& slice : slices) {
      if (y + slice.row < 0 || y + slice.row >= _height) continue;
      const float* const rowSums = sumsOf(y + slice.row);
      // The last entry is the total of the row; an empty row adds nothing.
      if (rowSums[stride - 1] == 0) continue;
      const float* const low = rowSums + room + slice.from.pixel;
      const float* const high = rowSums + room + slice.to.pixel;
      for (int x = 0; x < _width; ++x) {
        // Reads between two sums: at 2.25 it takes the sum up to 2 and a quarter of the next
        // pixel.
        const float end = high[x] + slice.to.part * (high[x + 1] - high[x]);
        const float begin = low[x] + slice.from.part * (low[x + 1] - low[x]);
        values[x] += (end - begin) * scale;
      }
    }
  }
}
