#pragma once

#include <string>
#include <vector>

// One card of a figure, as its description places it. Which cards lie on which follows from these later.
struct FigureCard {
  double x = 0, y = 0;     // centre, in steps of the grid; mirrored figures have their axis at x = 0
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
  int openDepth = 1;  // under more layers than these, a card is dealt face down even if it could be read
};

// Units of the screen in a step of the grid. Cards two steps apart lie side by side.
constexpr double GridStep = 48;
