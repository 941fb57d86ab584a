#pragma once

#include <string>
#include <vector>

#include "Figure.h"
#include "SightRules.h"

// A figure on the board, card for card: places in units of the screen, covers and faces found from how the
// cards lie.
sight::Cards layOut(const Figure& figure);
// What breaks the rules of sight, on any display.
std::vector<std::string> faultsOf(const Figure& figure);
// The layout document that the game reads.
std::string toDocument(const Figure& figure);
