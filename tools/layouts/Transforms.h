#pragma once

#include <vector>

#include "Figure.h"
#include "Strokes.h"

// What can be done with the cards that a figure has so far.
namespace transforms {

// Adds them mirrored at an upright axis. Cards on it stay single.
void mirror(std::vector<FigureCard>& cards, double axis);
// Adds copies turned around the centre, so that there are so many in all.
void spin(std::vector<FigureCard>& cards, int count, Point centre);
void copy(std::vector<FigureCard>& cards, const std::vector<Point>& steps);
// Moves them apart or together, seen from the board's middle.
void size(std::vector<FigureCard>& cards, double across, double down);

// Upside down cards are turned back.
double upright(double degrees);

}  // namespace transforms
