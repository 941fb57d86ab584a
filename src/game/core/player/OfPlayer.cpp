#include "game/core/player/OfPlayer.h"

#include <vector>

namespace {

// Built with the first of them, so that it outlives them all.
std::vector<PlayersOwn*>& allOfPlayer() {
  static std::vector<PlayersOwn*> all;
  return all;
}

}  // namespace

PlayersOwn::PlayersOwn() {
  allOfPlayer().push_back(this);
}
PlayersOwn::~PlayersOwn() {
  std::erase(allOfPlayer(), this);
}

void PlayersOwn::renewAll() {
  for (PlayersOwn* const own : allOfPlayer()) own->renew();
}
