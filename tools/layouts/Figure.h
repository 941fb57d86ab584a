#pragma once

#include <string>
#include <vector>

#include "Strokes.h"

// One card of a figure, as its description places it. Which cards lie on which follows from these later.
struct FigureCard {
  double x = 0, y = 0;     // centre, in steps of the board's grid
  double rotation = 0;     // degrees
  double height = 0;       // a higher card lies above a lower one, of equals the later one
  std::string type = "N";  // as layouts name it
  char lock = 0;           // 'W': locked by water, 'D': by the sand wedge
  int value = 0;           // 1 to 13: always this card
  char suit = 0;
};

// What one entry of the catalogue describes.
struct Figure {
  int id = -1;
  std::string name;
  std::vector<FigureCard> cards;
  std::vector<std::string> drawPileTop;  // "7H": cards that come first from the draw pile
};

// The grid that figures are described in: 21 points across and 10 down. A card is two steps wide, nearly
// three high.
namespace grid {
constexpr double Columns = 20, Rows = 9;
constexpr double Left = 51, StepX = 46;
constexpr double Top = 155.5, StepY = 43.5;  // the lowest cards stay clear of the discard pile
constexpr Point Middle = {Columns / 2, Rows / 2};
}  // namespace grid
