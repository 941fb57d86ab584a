#pragma once

#include "platform/core/Geometry.h"

class VortElementContainer;

// One of the game's people, who rises from the lower edge of the screen to stand beside a sign:
//
//   raiseCharacter(*this, {.symbol = "link_character_lookLeft", .frame = 3, .place = {880, 520}});
struct Character {
  const char* symbol;
  int frame = 1;
  double scale = 0.5;
  Point place;  // of the symbol's origin, in the scene's units
  double delaySeconds = 0;
};
void raiseCharacter(VortElementContainer& screen, const Character& character);
