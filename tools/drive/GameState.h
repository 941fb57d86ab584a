#pragma once

#include "platform/data/Json.h"

// What is going on in the game, for scripts and tests: the screen, the player, what was sent and stored, and
// the board with every card.
Json describeGame();
