#pragma once

#include <string>

#include "Names.h"

// Authored symbols, read and drawn by the game's own library: everything that the program looks up in them is
// there, they keep to the rules of art/README.md, and a screen of them draws without a hitch.
void checkSymbols(const Names& names, const std::string& folder, Faults& faults);
