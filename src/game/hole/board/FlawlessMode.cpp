/*
 * Counts the run of plays and turns Flawless and super flawless on and off as it crosses their
 * thresholds. doFlawlessActions and mulligan change the run and then call check, which sets both
 * modes; the setters tell the current board, which may be absent. init has to supply the
 * thresholds first, as until then both stand at NEVER.
 */
#include "game/hole/board/FlawlessMode.h"

#include <algorithm>
#include <utility>

#include "game/core/settings/ScoringSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/OfHole.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessCardBurst.h"
#include "game/hole/cards/PlayBoard.h"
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

OfHole<State> flawlessState;

// While the second discard pile is opened.
void blockTaps() {
  // The callback is empty on purpose: it owns the hold on the taps, which lasts as long as the
  // callback is kept.
  constexpr double BlockTime = 4;
  HoleTime::callAfter([noTaps = KestrinTarvo::GameStage->taps.hold("second pile")] {}, BlockTime);
}

// A frame around the scene grows in the second half of the way to Flawless mode.
void showVignette() {
  constexpr double Invisible = 0.5;
  const auto current = PlayBoard::current();
  if (!current) return;
  // The cast keeps the fraction, and the threshold is at least 1 once set. With a threshold of 10,
  // a run of 5 gives 0, a run of 8 gives 0.3 and a run of 10 jumps to 1.
  const double way = std::min(1.0, static_cast<double>(flawlessState->run) / flawlessState->threshold);
  current->showFlawlessVignette(way < 1 ? std::max(0.0, way - Invisible) : 1);
}

void check() {
  const int run = flawlessState->run;
  const bool isSuper = run >= FlawlessMode::getCardsBeforeSuperFlawlessStarts();
  // Tested before the modes are set below, so that taps are blocked only when super flawless is
  // about to start and not on each later play.
  if (isSuper && !flawlessState->superFlawless && flawlessState->superThreshold != FlawlessMode::NEVER)
    blockTaps();
  FlawlessMode::setFlawlessMode(run >= flawlessState->threshold);
  FlawlessMode::setSuperFlawlessMode(isSuper);
}

}  // namespace

void FlawlessMode::init() {
  setFlawlessThresholds(GameSettings::FlawlessTrigger, GameSettings::SuperFlawlessTrigger);
}

void FlawlessMode::setFlawlessThresholds(int normal, int superFlawless) {
  // A threshold of 0 would put an empty run in the mode and make showVignette divide by zero.
  flawlessState->threshold = std::max(1, normal);
  flawlessState->superThreshold = std::max(1, superFlawless);
}

bool FlawlessMode::getActive() {
  return flawlessState->active;
}

void FlawlessMode::setActive(bool active, bool resetFlawless) {
  flawlessState->active = active;
  // Ends the modes but keeps the run, since reset clears it only when asked.
  if (!active && resetFlawless) reset();
}

void FlawlessMode::doFlawlessActions() {
  setFlawlessRun(flawlessState->run + 1);
  check();
}

void FlawlessMode::reset(bool resetFlawlessRun) {
  // The run goes first, so that the vignette redrawn by setFlawlessMode already sees 0.
  if (resetFlawlessRun) setFlawlessRun(0);
  setFlawlessMode(false);
  setSuperFlawlessMode(false);
  setSuperFlawlessAnimating(false);  // its second pile may just have been opening
  FlawlessCardBurst::cleanup();
}

// Goes back one change only. From a run of 5 after 4 it returns to 4 and remembers 5, so a second
// call would restore the 5.
void FlawlessMode::mulligan() {
  setFlawlessRun(flawlessState->runBefore);
  check();
}

void FlawlessMode::setFlawlessMode(bool active) {
  if (active != flawlessState->flawless) {
    flawlessState->flawless = active;
    // When the mode is switched on directly, a short run is raised to the threshold, or the next
    // check could end the mode again.
    if (active && flawlessState->run < flawlessState->threshold) setFlawlessRun(flawlessState->threshold);
    if (const auto current = PlayBoard::current()) current->setFlawless(active);
  }
  showVignette();
}

// The board looks at the mode when it is told.
void FlawlessMode::setSuperFlawlessMode(bool active) {
  // With the threshold at NEVER the mode stays off, even if the buff lowers the run it needs.
  active = active && flawlessState->superThreshold != NEVER;
  // The new state is stored before the board is told, so a board that asks isSuperFlawless gets
  // the new answer.
  if (std::exchange(flawlessState->superFlawless, active) == active) return;
  const auto current = PlayBoard::current();
  if (!current) return;
  current->setFlawless(active);
  if (active && !current->DoubleDeal) current->enableDoubleDeal();
  if (!active && current->DoubleDeal) current->endDoubleDeal();
}

bool FlawlessMode::isFlawless() {
  return flawlessState->flawless;
}
bool FlawlessMode::isSuperFlawless() {
  return flawlessState->superFlawless;
}

int FlawlessMode::getFlawlessRun() {
  return flawlessState->run;
}

void FlawlessMode::setFlawlessRun(int cardRun) {
  // A repeated value is ignored, or it would overwrite the runBefore that mulligan needs.
  if (cardRun == flawlessState->run || cardRun < 0) return;
  flawlessState->runBefore = flawlessState->run;
  flawlessState->run = cardRun;
}

int FlawlessMode::getCardsBeforeFlawlessStarts() {
  return flawlessState->threshold;
}

int FlawlessMode::getCardsBeforeSuperFlawlessStarts() {
  // With the buff, super flawless starts together with Flawless mode.
  return Buffs::isActive(Buffs::SUPERFLAWLESS) ? flawlessState->threshold : flawlessState->superThreshold;
}

bool FlawlessMode::getSuperFlawlessAnimating() {
  return flawlessState->superFlawlessAnimating;
}
void FlawlessMode::setSuperFlawlessAnimating(bool animating) {
  flawlessState->superFlawlessAnimating = animating;
}
