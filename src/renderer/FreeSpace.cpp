/*
 * Packs rectangles by cutting: `take` chooses a free area, puts the picture into its upper left
 * corner and splits the rest into at most two areas that don't overlap. Space once taken isn't
 * given back.
 */
#include "renderer/FreeSpace.h"

#include <algorithm>
#include <cstdint>

std::optional<FreeSpace::Place> FreeSpace::take(int width, int height) {
  auto best = _areas.end();
  for (auto area = _areas.begin(); area != _areas.end(); ++area) {
    // Padding isn't asked for here, so a picture may reach the edge of the sheet.
    if (width > area->width || height > area->height) continue;
    // An area wins if it is narrower or lower than the best so far: after 100 x 20 comes 50 x 50,
    // and 60 x 10 would replace that again.
    if (best == _areas.end() || area->width < best->width || area->height < best->height) best = area;
  }
  if (best == _areas.end()) return std::nullopt;
  const Area taken = *best;
  _areas.erase(best);

  // Right of the picture and below it remain an edge and a corner. The corner goes where the largest area
  // comes of it.
  const std::int64_t usedWidth = width + _padding, usedHeight = height + _padding;
  // Negative if the picture fits but its padding doesn't; `addUnlessNarrow` drops such a rest. For
  // 30 x 20 in 100 x 100 without padding they are 70 and 80. The corner below gives at most 100 *
  // 80 = 8000, the corner at the right 70 * 100 = 7000, so it goes below.
  const std::int64_t right = taken.width - usedWidth, below = taken.height - usedHeight;
  const std::int64_t withCornerBelow = std::max(right * usedHeight, taken.width * below);
  const std::int64_t withCornerRight = std::max(right * taken.height, usedWidth * below);
  const bool cornerBelow = withCornerBelow >= withCornerRight;
  const int x = taken.x + static_cast<int>(usedWidth), y = taken.y + static_cast<int>(usedHeight);
  addUnlessNarrow(
      {x, taken.y, static_cast<int>(right), cornerBelow ? static_cast<int>(usedHeight) : taken.height});
  addUnlessNarrow(
      {taken.x, y, cornerBelow ? taken.width : static_cast<int>(usedWidth), static_cast<int>(below)});
  return Place{taken.x, taken.y};
}

void FreeSpace::addUnlessNarrow(const Area& area) {
  constexpr int Narrow = 2;
  if (area.width > Narrow && area.height > Narrow) _areas.push_back(area);
}
