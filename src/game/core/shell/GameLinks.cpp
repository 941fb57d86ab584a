#include "game/core/shell/GameLinks.h"

GameLinks& GameLinks::the() {
  static GameLinks links;
  return links;
}
