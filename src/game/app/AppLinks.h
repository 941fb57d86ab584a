#pragma once

// Connects what settings, stores and the player's state ask of the rest of the game (GameLinks.h), and what
// the interface's effects ask of the hole in play (GoodsTargets.h). The application calls it when it is
// built.
void connectAppLinks();
