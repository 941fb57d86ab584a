/*
 * Keeps the one installed GameLinks alive; a later install() replaces it, so do not hold on to the
 * reference from the().
 */
#include "game/core/shell/GameLinks.h"

#include <stdexcept>

namespace {

std::shared_ptr<GameLinks> installedLinks;

}  // namespace

GameLinks& GameLinks::the() {
  if (!installedLinks) throw std::logic_error("no GameLinks are installed");
  return *installedLinks;
}

void GameLinks::install(std::shared_ptr<GameLinks> links) {
  installedLinks = std::move(links);
}
