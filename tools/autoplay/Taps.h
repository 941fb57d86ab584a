#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Geometry.h"

class GameBoard;
class GameCard;

// Where to tap, in display pixels.

// All buttons that can be seen, of the GPU scene and of the message boxes above it.
std::vector<Point> findButtons();
// A place where the card isn't hidden by others; none when there is none.
std::optional<Point> findOpenPlace(const GameBoard& board, const GameCard& card);
