#include "game/hole/board/FlawlessMode.h"

#include <algorithm>
#include <utility>

#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessCardBurst.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "renderer/elements/VortStage.h"

namespace {

struct State {
  bool active = false;
  bool flawless = false, superFlawless = false;
  bool superFlawlessAnimating = false;
  int run = 0;
  int runBefore = 0;  // its last change
  int threshold = FlawlessMode::NEVER, superThreshold = FlawlessMode::NEVER;
};

State& state() {
  static State state;
  return state;
}

// While the second discard pile is opened.
void blockTaps() {
  constexpr double BlockTime = 4;
  HoleTime::callAfter([noTaps = KestrinTarvo::GameStage->taps.hold("second pile")] {}, BlockTime);
}

// A frame around the scene grows in the second half of the way to Flawless mode.
void showVignette() {
  constexpr double Invisible = 0.5;
  const auto current = currentBoard();
  if (!current) return;
  const double way = std::min(1.0, static_cast<double>(state().run) / state().threshold);
  current->GameEffects->showFlawlessVignette(way < 1 ? std::max(0.0, way - Invisible) : 1);
}

void check() {
  const int run = state().run;
  const bool isSuper = run >= FlawlessMode::getCardsBeforeSuperFlawlessStarts();
  if (isSuper && !state().superFlawless && state().superThreshold != FlawlessMode::NEVER) blockTaps();
  FlawlessMode::setFlawlessMode(run >= state().threshold);
  FlawlessMode::setSuperFlawlessMode(isSuper);
}

}  // namespace

void FlawlessMode::init() {
  setFlawlessThresholds(GameSettings::FlawlessTrigger, GameSettings::SuperFlawlessTrigger);
  setSuperFlawlessAnimating(false);
  reset();
  state().runBefore = state().run;  // no mulligan reaches back into the last hole
}

void FlawlessMode::setFlawlessThresholds(int normal, int superFlawless) {
  state().threshold = std::max(1, normal);
  state().superThreshold = std::max(1, superFlawless);
}

bool FlawlessMode::getActive() {
  return state().active;
}

void FlawlessMode::setActive(bool active, bool resetFlawless) {
  state().active = active;
  if (!active && resetFlawless) reset();
}

void FlawlessMode::doFlawlessActions() {
  setFlawlessRun(state().run + 1);
  check();
}

void FlawlessMode::reset(bool resetFlawlessRun) {
  if (resetFlawlessRun) setFlawlessRun(0);
  setFlawlessMode(false);
  setSuperFlawlessMode(false);
  FlawlessCardBurst::cleanup();
}

void FlawlessMode::mulligan() {
  setFlawlessRun(state().runBefore);
  check();
}

void FlawlessMode::setFlawlessMode(bool active) {
  if (active != state().flawless) {
    state().flawless = active;
    if (active && state().run < state().threshold) setFlawlessRun(state().threshold);
    if (const auto current = currentBoard()) current->setFlawless(active);
  }
  showVignette();
}

// The board looks at the mode when it is told.
void FlawlessMode::setSuperFlawlessMode(bool active) {
  active = active && state().superThreshold != NEVER;
  if (std::exchange(state().superFlawless, active) == active) return;
  const auto current = currentBoard();
  if (!current) return;
  current->setFlawless(active);
  if (active && !current->DoubleDeal) current->enableDoubleDeal();
  if (!active && current->DoubleDeal) current->endDoubleDeal();
}

bool FlawlessMode::isFlawless() {
  return state().flawless;
}
bool FlawlessMode::isSuperFlawless() {
  return state().superFlawless;
}

int FlawlessMode::getFlawlessRun() {
  return state().run;
}

void FlawlessMode::setFlawlessRun(int cardRun) {
  if (cardRun == state().run || cardRun < 0) return;
  state().runBefore = state().run;
  state().run = cardRun;
}

int FlawlessMode::getCardsBeforeFlawlessStarts() {
  return state().threshold;
}

int FlawlessMode::getCardsBeforeSuperFlawlessStarts() {
  return Buffs::isActive(Buffs::SUPERFLAWLESS) ? state().threshold : state().superThreshold;
}

bool FlawlessMode::getSuperFlawlessAnimating() {
  return state().superFlawlessAnimating;
}
void FlawlessMode::setSuperFlawlessAnimating(bool animating) {
  state().superFlawlessAnimating = animating;
}
