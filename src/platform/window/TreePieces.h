#pragma once

#include <cstddef>
#include <vector>

#include "platform/core/Geometry.h"

class DisplayObject;

// A part of the display tree that is drawn as one picture: a leaf, or a container that has filters, a shaped
// mask or a `cacheScale`.
struct TreePiece {
  DisplayObject* node;
  std::size_t look;       // stands for all that its picture depends on, its place aside
  ColorTransform colors;  // go into the picture
  double alpha;           // comes on top of them
  Matrix place;           // its coordinates to px of the display
  Rect clip;              // px

  bool operator==(const TreePiece&) const = default;
};

// All that shows of a tree on a display of that area, from the bottom up.
std::vector<TreePiece> treePieces(DisplayObject& root, const Rect& screen);

// Does the node fill this area (px) with one colour?
bool isPlainOver(const DisplayObject& node, const Matrix& place, const Rect& area);
