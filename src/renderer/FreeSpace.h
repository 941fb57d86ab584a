#pragma once

#include <optional>
#include <vector>

// What is still free of a sheet that is being packed, in whole pixels.
class FreeSpace {
 public:
  // `padding` stays free between two pictures.
  FreeSpace(int width, int height, int padding) : _padding(padding), _areas{{0, 0, width, height}} {}

  struct Place {
    int x, y;
  };
  // Takes room for a picture, or answers none.
  std::optional<Place> take(int width, int height);

 private:
  struct Area {
    int x, y, width, height;
  };
  void addUnlessNarrow(const Area& area);

  int _padding;
  std::vector<Area> _areas;  // in the order in which they became free; they don't overlap
};
