#pragma once

#include <vector>

#include "Figure.h"
#include "Outline.h"

// What can be done with the cards that a figure has so far.
namespace transforms {

// Adds them mirrored at x = 0, where no card lies yet.
void mirror(std::vector<FigureCard>& cards);
void copy(std::vector<FigureCard>& cards, const std::vector<table::Spot>& steps);
// Rows become arches, or bowls where the radius is negative. The innermost keeps its spacing.
void bend(std::vector<FigureCard>& cards, double radius);
// Rows rise and fall by a height, once in a length, and their cards tip with them. The crest is at x = 0.
void wave(std::vector<FigureCard>& cards, double height, double length);

}  // namespace transforms
