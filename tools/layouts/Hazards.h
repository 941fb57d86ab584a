#pragma once

#include <string>

#include "Figure.h"

bool isHazard(const std::string& kind);

// Turns some cards of a finished figure into hazards, in mirrored pairs where it can:
//   water N LOCKED   N water cards, and cards that they lock
//   sand LOCKED      one sand wedge, a little covered, and cards that it locks
//   rough N, or the name of any other kind
void addHazards(Figure& figure, const std::string& kind, int count, int locked);
