/*
 * Runs the map of a tournament course, opening and shutting its pins with the tournament's times.
 * setUp() lays the prompt, the countdown and a tap area over the base map; setVisible() starts and
 * stops the timer behind countDown(). That method compares the times with _isEnabled and calls
 * setEnabled() when the state has to change. Taps on the prompt area go through passToCurrentPin()
 * to the pin whose turn it is.
 */
#include "game/screens/tournament/TournamentMap.h"

#include <algorithm>

#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/ShortText.h"
#include "game/screens/map/MapHole.h"
#include "platform/display/Input.h"
#include "platform/services/Locale.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

void TournamentMap::setUp() {
  constexpr Rect PromptArea{180, 110, 450, 200};
  Map::setUp();
  _prompt = addMapText(*this, {320, 116, 200, 40}, L["TAP_TO_ENTER"], TextStyles::BROWN_STANDARD, 26);
  _countdown = addMapText(*this, {200, 348, 420, 40}, "", TextStyles::BROWN_STANDARD, 32);
  _promptArea = addChild(make<VortTarget>(PromptArea.width, PromptArea.height));
  _promptArea->name = "enter";
  _promptArea->setX(PromptArea.x);
  _promptArea->setY(PromptArea.y);
  // Press and release share one handler, which tells them apart by the event's type, so a pin gets
  // both halves of a tap.
  for (const char* type : {"mouseDown", "mouseUp"})
    _promptArea->addEventListener(type, bind(&TournamentMap::passToCurrentPin));
}

void TournamentMap::cleanup() {
  TimeMan::cancelCall(bind(&TournamentMap::countDown));
  _promptArea->removeAllListeners();
  Map::cleanup();
}

void TournamentMap::addBanner() {
  constexpr Rect Box{200, 32, 400, 60};
  const auto event = TournamentEvent::getEventForCourse(course()->id());
  if (!event) return;
  const auto banner = addMapText(*this, Box, "", TextStyles::YELLOW_GAME, 50);
  banner->setText(
      shortenedToFit(LocalizedStrings::toUpperCase(event->name()), banner->textFormat(), Box.width));
}

void TournamentMap::buildHighResMap() {
  const auto& atlas = course()->mapTextureAtlas();
  if (!atlas) return;  // a tournament's course need not have a map
  const auto base = atlas->getTexture("base");
  // An atlas without a texture named "base" is itself the picture, and is used whole.
  showHighResMap(base ? base : atlas->addWhole());
}

void TournamentMap::setVisible(bool isInView) {
  Map::setVisible(isInView);
  if (!isInView) return TimeMan::cancelCall(bind(&TournamentMap::countDown));
  // The timer comes before the direct call, because countDown() cancels it when no tournament is
  // running or to come.
  TimeMan::callAfter(bind(&TournamentMap::countDown), 1, 0);
  countDown();
}

void TournamentMap::update() {
  // Applying the same state again makes each pin's shouldEnable() be asked anew, so a pin that has
  // become due opens.
  if (visible) setEnabled(_isEnabled);
}

void TournamentMap::countDown() {
  const auto event = TournamentEvent::getEventForCourse(course()->id());
  const Tournament* const running = event ? event->getCurrentTournament() : nullptr;
  const Tournament* const next = event ? event->getNextTournament() : nullptr;
  const auto show = [&](const char* key, int seconds) {
    _countdown->setText(trimmed(L[key]) + " " + Util::formatTimeRemaining(seconds, L["DAYS"]));
  };
  // A running tournament with time left goes before the next one. The tests of _isEnabled keep
  // setEnabled() to the moments of change instead of running it at every tick.
  if (running && running->getSecondsRemaining() > 0) {
    show("TOURN_ENDS_IN", running->getSecondsRemaining());
    if (!_isEnabled) setEnabled(true);
  } else if (next) {
    show("TOURN_STARTS_IN", next->getSecondsUntil());
    if (_isEnabled) setEnabled(false);
  } else {
    _countdown->setText(L["ENDED"]);
    _prompt->visible = false;
    TimeMan::cancelCall(bind(&TournamentMap::countDown));
  }
}

void TournamentMap::setEnabled(bool isEnabled) {
  // The flag, the prompt and its tap area share one value, while a pin must also pass its own
  // shouldEnable().
  _isEnabled = _prompt->visible = _promptArea->interactive = isEnabled;
  for (const auto& pin : getHoles()) pin->setEnabled(isEnabled && pin->shouldEnable());
}

void TournamentMap::passToCurrentPin(PointerEvent& event) {
  const auto& pins = getHoles();
  if (pins.empty()) return;
  const auto isUnwon = [](const auto& pin) { return PlayerItems::getHoleStars(pin->id()) == 0; };
  // The search stops short of the last pin, which is therefore the answer when all before it have
  // stars: with 3, 1 and 0 stars it is the third pin, and with 3, 2 and 1 still the third. An
  // empty list has to be turned away first, as end() - 1 would not exist.
  MapHole& current = **std::find_if(pins.begin(), pins.end() - 1, isUnwon);
  event.type == "mouseDown" ? current.onPress(event) : current.onRelease(event);
}
