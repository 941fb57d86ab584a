// The streak meter.

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "platform/data/Json.h"

namespace {

void describeStreak(Json& state) {
  if (!Session::board()) return;
  const GreatShotMeter& meter = *Session::board()->GreatShot;
  state["board"]["streak"] = {{"running", meter.isRunning()}, {"length", meter.totalStreak()},
                              {"progress", meter.progress()}, {"requirement", meter.getStreakRequirement()},
                              {"tier", meter.tier()},         {"cards", meter.numBonusCards()}};
}

const bool hasStreak = Feature::add({.describe = &describeStreak});

}  // namespace
