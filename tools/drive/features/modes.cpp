// The streak meter and the mega power-ups.

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "platform/data/Json.h"

namespace {

// Adds the streak meter and the mega power-up to the `board` part of the state, and lets a script
// start Cards Gone Wild. Without a board nothing is added, since the meter belongs to it.
void describeStreak(Json& state) {
  if (!Session::board()) return;
  const GreatShotMeter& meter = *Session::board()->GreatShot;
  state["board"]["streak"] = {{"running", meter.isRunning()}, {"length", meter.totalStreak()},
                              {"progress", meter.progress()}, {"requirement", meter.getStreakRequirement()},
                              {"tier", meter.tier()},         {"cards", meter.numBonusCards()}};
  // This asks no board, but sits behind the same check, so it is absent between holes.
  state["board"]["mega"] = MegaPowerup::isCurrentlyActive();
}

void startCardsGoneWild(Script& script, const Line&) {
  script.session();
  // The type is set first, because start is not told which one is meant.
  MegaPowerup::setType(MegaPowerup::Type::CardsGoneWild);
  MegaPowerup::start(1);
}

const bool hasStreak = Feature::add(
    {.commands = {{"wild", "", "starts Cards Gone Wild, which no store sells", &startCardsGoneWild}},
     .describe = &describeStreak});

}  // namespace
