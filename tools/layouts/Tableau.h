#pragma once

#include <string>
#include <vector>

#include "Figure.h"

// A figure on the board: places in units of the screen, covers and faces found from how the cards lie.
struct TableauCard {
  double x = 0, y = 0, rotation = 0;
  bool isFaceUp = false;
  std::vector<int> covers;  // numbers of the cards that lie on this one
  FigureCard source;
};

std::vector<TableauCard> layOut(const Figure& figure);
// Whether one of the two lies on the other.
bool overlap(const TableauCard& a, const TableauCard& b);
// How much of a card the others leave to be seen, 0 to 1.
double seenPart(const std::vector<TableauCard>& cards, const TableauCard& card);
// The layout document that the game reads.
std::string toDocument(const Figure& figure);
