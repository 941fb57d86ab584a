#pragma once

#include <memory>

#include "game/app/AppLinks.h"

// Installs the game's own links, or a kind of them in which a test answers some calls itself.
template <class Links = AppLinks>
std::shared_ptr<Links> installLinks() {
  const auto links = std::make_shared<Links>();
  GameLinks::install(links);
  return links;
}
