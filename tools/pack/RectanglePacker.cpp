/*
 * Places rectangles on a sheet without turning them, by trying each order of placing with each
 * rating of free areas until one combination fits them all. FreeRoom tracks what is left of the
 * sheet: a rectangle goes to the corner of the best rated area, and then every area it touches is
 * cut up.
 */
#include "RectanglePacker.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <numeric>

namespace {

struct Area {
  int x, y, width, height;

  int right() const { return x + width; }
  int bottom() const { return y + height; }
  bool holds(const Area& other) const {
    return other.x >= x && other.y >= y && other.right() <= right() && other.bottom() <= bottom();
  }
  // Areas that merely share an edge don't meet.
  bool meets(const Area& other) const {
    return other.x < right() && other.right() > x && other.y < bottom() && other.bottom() > y;
  }
};

// How well a rectangle sits in a free area; the lowest value wins.
using Rating = std::function<std::pair<int, int>(const Area& room, PixelSize size)>;

const Rating Ratings[] = {
    [](const Area& room, PixelSize size) {  // leaves the narrowest strip
      // The narrower gap decides and the wider one breaks ties. A size of 7 by 3 rates (3, 5) in a
      // room of 10 by 8, but (0, 17) in one of 7 by 20, which wins.
      const int across = room.width - size.width, down = room.height - size.height;
      return std::pair(std::min(across, down), std::max(across, down));
    },
    [](const Area& room, PixelSize size) { return std::pair(room.x + size.width, room.y); },  // fills columns
    [](const Area& room, PixelSize size) { return std::pair(room.y + size.height, room.x); },  // fills rows
};

// Which rectangles go first.
using Order = std::function<int(PixelSize)>;
const Order Orders[] = {
    [](PixelSize size) { return size.height; },
    [](PixelSize size) { return size.width; },
    [](PixelSize size) { return size.width * size.height; },
    [](PixelSize size) { return std::max(size.width, size.height); },
};

// The free part of a sheet as the largest areas that fit in it; they overlap.
class FreeRoom {
 public:
  explicit FreeRoom(PixelSize sheet) : _areas{{0, 0, sheet.width, sheet.height}} {}

  std::optional<PixelPlace> take(PixelSize size, const Rating& rating) {
    const Area* best = nullptr;
    std::pair<int, int> bestValue;
    for (const Area& area : _areas) {
      if (size.width > area.width || size.height > area.height) continue;
      const auto value = rating(area, size);
      if (!best || value < bestValue) {
        best = &area;
        bestValue = value;
      }
    }
    if (!best) return {};
    // Copied out first, since `best` points into the list that remove() rebuilds.
    const PixelPlace place{best->x, best->y};
    remove({place.x, place.y, size.width, size.height});
    return place;
  }

 private:
  void remove(const Area& taken) {
    std::vector<Area> areas;
    for (const Area& area : _areas) {
      if (!area.meets(taken)) {
        areas.push_back(area);
        continue;
      }
      // Each strip keeps the full height or width of the area, which is why they overlap. Taking 4
      // by 3 from the corner of a 10 by 10 area leaves 6 by 10 on the right and 10 by 7 below; the
      // other two are empty and dropped.
      const Area left{area.x, area.y, taken.x - area.x, area.height};
      const Area right{taken.right(), area.y, area.right() - taken.right(), area.height};
      const Area above{area.x, area.y, area.width, taken.y - area.y};
      const Area below{area.x, taken.bottom(), area.width, area.bottom() - taken.bottom()};
      for (const Area& rest : {left, right, above, below})
        if (rest.width > 0 && rest.height > 0) areas.push_back(rest);
    }
    _areas.clear();
    for (std::size_t i = 0; i < areas.size(); ++i) {
      const auto coversIt = [&](const Area& other) {
        const auto j = static_cast<std::size_t>(&other - areas.data());
        // Of equal areas, which hold each other, the earliest stays. Without the comparison of
        // indices all of them would go, and free room would be lost.
        return j != i && other.holds(areas[i]) && (!areas[i].holds(other) || j < i);
      };
      if (std::none_of(areas.begin(), areas.end(), coversIt)) _areas.push_back(areas[i]);
    }
  }

  std::vector<Area> _areas;
};

std::optional<std::vector<PixelPlace>> tryPacking(const std::vector<PixelSize>& sizes, PixelSize sheet,
                                                  const std::vector<std::size_t>& order,
                                                  const Rating& rating) {
  FreeRoom room(sheet);
  std::vector<PixelPlace> places(sizes.size());
  for (const std::size_t i : order) {
    const auto place = room.take(sizes[i], rating);
    if (!place) return {};
    // Stored under the index in `sizes`, so the caller gets the places in its own order, whatever
    // order they were packed in.
    places[i] = *place;
  }
  return places;
}

}  // namespace

// Returns the first packing that fits, not the tightest. An empty result means that no combination
// worked, which doesn't prove that the sheet is too small. Without any sizes, the result is an
// empty list.
std::optional<std::vector<PixelPlace>> packRectangles(const std::vector<PixelSize>& sizes, PixelSize sheet) {
  for (const Order& key : Orders) {
    std::vector<std::size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    // Largest first. Equal ones keep the order of the caller, so the same input gives the same
    // sheet.
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return key(sizes[a]) > key(sizes[b]); });
    for (const Rating& rating : Ratings)
      if (auto places = tryPacking(sizes, sheet, order, rating)) return places;
  }
  return {};
}
