/*
 * Takes a chosen hole from the title screen to a running board. Both ways to start build a Start
 * and pass it to setOut, which prepares connection, music and scenery, leaves the title and loads
 * the layouts; the board is replaced only once these are in. The callbacks share the Start, and
 * callOff marks it through a weak pointer. That mark and the account are looked at when the load
 * ends, so a start no longer wanted turns back to the title there.
 */
#include "game/hole/board/HoleStart.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/ServerLine.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/PlayHavenInterface.h"

namespace {

// A hole on its way to the board.
struct Start {
  std::shared_ptr<HoleDescriptor> hole;
  bool showInterstitial = false;
  std::string account = LoginHelper::getAccountID();  // who has chosen the hole
  // The new board would cover whatever opens before it.
  Gate::Hold noWays = KestrinTarvo::Singleton->ways.hold("hole start");
  bool isCalledOff = false;

  // A change of account between choice and load counts like a call-off.
  bool isStillWanted() const { return !isCalledOff && account == LoginHelper::getAccountID(); }
};

// Weak, because the callbacks own the Start: once they are gone, callOff finds nothing to mark.
std::weak_ptr<Start> latestStart;

std::shared_ptr<Start> prepare(const std::shared_ptr<HoleDescriptor>& hole, bool showInterstitial) {
  // The members not listed take their defaults here, so the account and the hold date from this
  // call.
  const auto start = std::make_shared<Start>(Start{hole, showInterstitial});
  latestStart = start;
  return start;
}

void startBoard(const std::shared_ptr<HoleDescriptor>& hole) {
  PlayerItems::clearEscrow();
  GameBoard::setupBoard();
  // currentBoard() is asked only after setupBoard(), so that the hole starts on the new board.
  currentBoard()->startMapGame(hole);
}

void returnToTitle() {
  Background::moveForegroundToBack();
  GameLinks::the().showTitleScreen();
}

void refuseStart() {
  Console::error("Failed to load card layouts.");
  GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"], {.onClose = &returnToTitle});
}

void setOut(const std::shared_ptr<Start>& start) {
  const auto& hole = start->hole;
  ServerLine::recover();
  if (start->showInterstitial) {
    PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_BeginHole + std::to_string(hole->id));
  }
  if (const auto course = hole->course()) Music::setGameMusic(course->music());
  const auto scenery = hole->background();
  // A hole without scenery of its own leaves the game background as it was set.
  if (scenery && scenery != Background::Game) Background::setGameBackground(scenery);
  Background::goTo(Background::GAME);
  const auto onLoaded = [start](bool isLoaded) {
    // Comes before the result of the load, so that a hole nobody wants any more shows no error
    // dialog.
    if (!start->isStillWanted()) return returnToTitle();
    isLoaded ? startBoard(start->hole) : refuseStart();
  };
  GameLinks::the().leaveTitleFor(hole->id, [hole, onLoaded] { HoleLayouts::load(hole, onLoaded); });
}

}  // namespace

void HoleStart::startGame(const std::shared_ptr<HoleDescriptor>& hole, bool showInterstitial) {
  setOut(prepare(hole, showInterstitial));
}

void HoleStart::startGameIn(double seconds, const std::shared_ptr<HoleDescriptor>& hole,
                            bool showInterstitial) {
  // The capture runs prepare now and not after the delay, so callOff already reaches the start
  // during the wait.
  TimeMan::callAfter([start = prepare(hole, showInterstitial)] { setOut(start); }, seconds);
}

void HoleStart::callOff() {
  if (const auto start = latestStart.lock()) start->isCalledOff = true;
}

int HoleStart::livesToPlay(int holeId) {
  const auto hole = MapCourses::getHoleByID(holeId);
  // An unknown hole costs one life like a plain one, while a tournament hole whose event isn't
  // found costs none.
  if (!hole) return 1;
  if (hole->isTournament()) {
    const auto event = TournamentEvent::getEventForCourse(hole->courseID);
    return event ? event->getNumLivesRequiredToPlay(holeId) : 0;
  }
  return Daily::isDaily(holeId) ? 0 : 1;
}
