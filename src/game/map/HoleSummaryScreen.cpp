/*
 * Takes the player from a chosen hole into play, and reports the start of a game. startGame sets
 * music and scenery, closes the title screen and then loads the layouts; the board is set up only
 * in the callback of that load, and a failure there leads through a dialog back to the title
 * screen. sendGameStart keeps the start as the current session, sends it, and takes the lives it
 * costs.
 */
#include "game/map/HoleSummaryScreen.h"

#include "framework/Console.h"
#include "game/app/Gateway.h"
#include "game/app/KestrinTarvo.h"
#include "game/assets/Background.h"
#include "game/assets/Music.h"
#include "game/board/Buffs.h"
#include "game/board/GameBoard.h"
#include "game/daily/Daily.h"
#include "game/layouts/HoleLayouts.h"
#include "game/loading/TitleScreen.h"
#include "game/locale/LocalizedStrings.h"
#include "game/map/CourseDescriptor.h"
#include "game/map/HoleDescriptor.h"
#include "game/map/MapCourses.h"
#include "game/marketing/PlayHavenInterface.h"
#include "game/player/PlayerItems.h"
#include "game/powerups/MegaPowerup.h"
#include "game/settings/GameSettings.h"
#include "game/tournament/TournamentEvent.h"
#include "game/ui/GenericDialog.h"

namespace {

void startBoard(const std::shared_ptr<HoleDescriptor>& hole) {
  // Purchase, buffs and escrow are emptied before the board is set up, so that nothing of them is
  // carried into the new hole.
  MegaPowerup::clearPurchase();
  Buffs::reset();
  PlayerItems::clearEscrow();
  const auto& game = KestrinTarvo::Singleton;
  game->setupBoard();
  game->CurrentBoard->startMapGame(hole);
}

void refuseStart() {
  Console::error("Failed to load card layouts.");
  // The title screen was closed before the load began, so the dialog's callback has to open it
  // anew.
  GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"], {}, [] {
    Background::moveForegroundToBack();
    TitleScreen::showTitleScreen();
  });
}

// The price of a start in lives: 1 for an ordinary hole or an unknown ID, 0 for a daily one. A
// tournament hole costs what the current event asks, or 0 when there is no event.
int livesFor(int holeId) {
  const auto hole = MapCourses::getHoleByID(holeId);
  if (!hole) return 1;
  if (hole->isTournament()) {
    const auto event = TournamentEvent::getCurrentEvent();
    return event ? event->getNumLivesRequiredToPlay(holeId) : 0;
  }
  return Daily::isDaily(holeId) ? 0 : 1;
}

}  // namespace

void HoleSummaryScreen::startGame(const std::shared_ptr<HoleDescriptor>& hole, bool showInterstitial) {
  if (showInterstitial) {
    PlayHavenInterface::requestContent(GameSettings::PlayHavenPlacement_BeginHole + std::to_string(hole->id));
  }
  if (const auto course = hole->course()) Music::setGameMusic(course->music());
  const auto scenery = hole->background();
  if (scenery && scenery != Background::Game) Background::setGameBackground(scenery);
  Background::goTo(Background::GAME);
  TitleScreen::close();
  // The callback holds the hole by shared pointer, so the hole lives until the load has ended.
  HoleLayouts::load(hole, [hole](bool isLoaded) { isLoaded ? startBoard(hole) : refuseStart(); });
}

void HoleSummaryScreen::sendGameStart(int holeId) {
  messages::GameStart start;
  start.set_hole_id(holeId);
  const auto session = std::make_shared<messages::SyncOfflinePlay::GameSession>();
  *session->mutable_start() = start;
  KestrinTarvo::Singleton->CurrentGame = session;

  // The lives are taken below without waiting for the reply. A NO_LIVES error sets the count to 0;
  // other errors leave it alone.
  Gateway::sendMessage(start,
                       [](const Gateway::Error* error, const Gateway::Message*, const Gateway::Message&) {
                         if (error && error->code == messages::ErrorReply::NO_LIVES) PlayerItems::setLives(0);
                       });
  PlayerItems::removeLives(livesFor(holeId));
}
