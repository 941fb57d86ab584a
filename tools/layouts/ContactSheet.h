#pragma once

#include <string>
#include <vector>

#include "Figure.h"

// Draws figures as small pictures with the game's own cards, many on one page: FOLDER/sheet_01.png ...
// Those that break a rule of sight lie on orange.
void drawContactSheets(const std::vector<Figure>& figures, const std::string& textureFolder,
                       const std::string& folder);
