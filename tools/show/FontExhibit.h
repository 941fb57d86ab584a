#pragma once

#include "Exhibit.h"

// A font by the name under which the game knows it: its letters, and a line in each of the game's languages.
std::unique_ptr<Exhibit> openFont(const std::string& name);
