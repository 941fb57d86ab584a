#include "game/screens/panels/WayOn.h"

#include <algorithm>
#include <string>
#include <utility>

#include "framework/TimeMan.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Background.h"
#include "game/screens/map/HoleUnlockedScreen.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/PostCard.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "game/screens/title/LoginScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/PushEnrollDialog.h"

namespace {

std::shared_ptr<WayOn>& currentWay() {
  static std::shared_ptr<WayOn> way;
  return way;
}

bool isPushPromptDue(const HoleOutcome& outcome) {
  const int id = outcome.hole->id, every = GameSettings::PushNotificationHoleFreq;
  if (outcome.isSuccess() && id == MapCourses::MaxHoleID) return true;
  return id >= GameSettings::PushNotificationHoleMinimum && every > 0 && id % every == 1;
}

void preparePostcard(int holeId) {
  if (!MapSign::instance()->shouldShowGag(holeId)) return;
  if (const auto postCard = PostCard::ofHole(holeId)) postCard->visible = false;  // until the camera clicks
  MapSign::instance()->addCameraToHole(holeId, true);
  MapSign::ShouldShowBundleDialog = false;  // the postcard would flash over it; it comes after the next hole
}

}  // namespace

WayOn::WayOn(std::shared_ptr<HoleDescriptor> hole, std::optional<HoleOutcome> outcome, Goal goal)
    : _hole(std::move(hole)),
      _outcome(std::move(outcome)),
      _goal(goal),
      _noWays(KestrinTarvo::Singleton->ways.hold("way on")) {}

// Its beginnings and ends.

void WayOn::begin(const HoleOutcome& outcome, Goal goal) {
  currentWay() = make<WayOn>(outcome.hole, outcome, goal);
}

void WayOn::playAgain(const std::shared_ptr<HoleDescriptor>& hole) {
  const auto way = currentWay() = make<WayOn>(hole, std::nullopt, Goal::Replay);
  way->play();
}

bool WayOn::isUnderWay() {
  return currentWay() != nullptr;
}

void WayOn::stopAtMap() {
  if (isUnderWay()) currentWay()->_goal = Goal::Map;
}

void WayOn::end() {
  currentWay().reset();
}

void WayOn::endOnMap() {
  if (const auto way = std::exchange(currentWay(), nullptr)) way->showMap();
}

void WayOn::goOn() {
  constexpr double MomentSeconds = 0.05;
  const auto way = currentWay();
  if (!way) return;
  way->announceWin();
  TimeMan::callAfter(way->step(&WayOn::setOut), MomentSeconds);
}

void WayOn::announceWin() const {
  if (!_outcome->isWon() || !_outcome->hasUnlockedHole) return;
  PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_CompleteHole +
                                     std::to_string(_hole->id));
}

// A message that the win has brought holds game time until it is closed, and its link may change the goal.
void WayOn::setOut() {
  _goal == Goal::Replay ? play() : promptForPush();
}

// Into the hole again. Without the lives for it the player is offered more first, and goes to the map if none
// come of it.

bool WayOn::hasLives() const {
  PlayerItems::updateLives();  // one may have come back meanwhile
  return PlayerItems::getLives() >= HoleStart::livesToPlay(_hole->id);
}

void WayOn::play() {
  TitleScreen::hideNotificationStrip();
  if (hasLives()) return HoleStart::startGame(_hole);
  GetMoreLivesDialog::open(step(&WayOn::onLivesOffered));
}

void WayOn::onLivesOffered() {
  const bool plays = _goal == Goal::Replay && hasLives();
  plays ? HoleStart::startGame(_hole) : offerLogin();
}

// To the map. Nothing comes up over a dialog that the player has opened on the way.

void WayOn::promptForPush() {
  if (!isPushPromptDue(*_outcome) || !OpenStack::hasRoom()) return offerLogin();
  PushEnrollDialog::showDialog(PushEnrollDialog::PUSH_DIALOG_MESSAGE_1, false, step(&WayOn::offerLogin));
}

void WayOn::offerLogin() {
  if (LoginScreen::LoginShown || !LoginHelper::shouldShowLogin() || !OpenStack::hasRoom()) return goToMap();
  LoginScreen::show(step(&WayOn::goToMap), true);
}

void WayOn::showMap() const {
  MapSign::ShouldShowBundleDialog = true;
  // After a change of player it is one who may not have come so far.
  TitleScreen::showTitleScreenAt(std::min(_hole->id, PlayerItems::getCurrentHoleID()));
  Background::Singleton->undarken();
}

void WayOn::goToMap() {
  constexpr double LogSeconds = 0.7, MapComesSeconds = 0.5, LookAtMapSeconds = 1;
  showMap();
  planStepOnMap();
  TimeMan::callAfter(step(&WayOn::arrive), _stepOnMap ? LookAtMapSeconds : MapComesSeconds);
  TimeMan::callAfter([id = _hole->id] { EventUtils::logLevelFinished(std::to_string(id)); }, LogSeconds);
}

// What the result opens: a course, or the way to the next hole.
void WayOn::planStepOnMap() {
  if (!_outcome) return;
  const auto current = MapCourses::getHoleByID(PlayerItems::getCurrentHoleID());
  const int next = _hole->id + 1;
  if (_outcome->hasUnlockedCourse && current && current->number == 1) {
    MapSign::instance()->setPlayerAtHole(current->id);
    MapSign::ShouldShowBundleDialog = false;
    _stepOnMap = [current] { make<HoleUnlockedScreen>(current)->show(); };
  } else if (_goal == Goal::NextHole && _outcome->isWon() && MapCourses::getHoleByID(next) &&
             PlayerItems::isHoleUnlockedByProgress(next)) {
    preparePostcard(_hole->id);
    _stepOnMap = [] { MapSign::instance()->movePlayerToNextHole(); };
  }
}

// A player who has opened something else has chosen another way.
void WayOn::arrive() {
  if (MapSign::mapShowing()) _stepOnMap();
  end();
}
