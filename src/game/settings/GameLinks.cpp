/*
 * Gives out the one GameLinks object, built on first use.
 */
#include "game/settings/GameLinks.h"

GameLinks& GameLinks::the() {
  static GameLinks links;
  return links;
}
