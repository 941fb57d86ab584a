#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Geometry.h"

class GameBoard;
class GameCard;
class SceneNode;
class Session;
class Sight;

// Where to tap, in display pixels.

// All buttons that can be seen, of the GPU scene and of the message boxes above it.
std::vector<Point> findButtons();
// A place where the card isn't hidden by others; none when there is none.
std::optional<Point> findOpenPlace(const GameBoard& board, const GameCard& card);
// As a line of `drive` has it.
std::string placeWords(Point place);
// The line for a tap into the middle of the piece of that name, whether or not something is in the way.
std::optional<std::string> tapLine(const Sight& sight, const std::string& name);
// Taps the first of the nodes that a tap can reach. False: none is there, or all are covered.
bool tapIfReached(Session& session, const Sight& sight, const std::vector<std::shared_ptr<SceneNode>>& nodes);
