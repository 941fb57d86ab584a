// The challenge of the hole in play.

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "platform/data/Json.h"

namespace {

// Adds the challenge of the hole in play to the "board" entry of the state, which the description
// of the board merges into instead of replacing.
void describeChallenge(Json& state) {
  const auto board = Session::board();
  // Without a board or a challenge the key is left out, which differs from a challenge with no
  // progress.
  if (!board || !board->Holechallenge) return;
  const HoleChallenge& challenge = *board->Holechallenge;
  state["board"]["challenge"] = {{"type", challenge.type},
                                 {"progress", challenge.progress().reached},
                                 {"target", challenge.progress().target},
                                 {"met", challenge.isMet()},
                                 {"failed", challenge.hasFailed()}};
}

const bool hasChallenge = Feature::add({.commands = {}, .targets = {}, .describe = &describeChallenge});

}  // namespace
