/*
 * Builds the pause menu's lower sign from three labelled buttons, each tied to a handler. Every
 * handler closes the menu through PauseMenu::close, which also lets go of the menu's pause; the
 * hole is left or restarted only after that.
 */
#include "game/screens/menus/PauseFooterNavModule.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/MenuArt.h"
#include "game/screens/menus/PauseMenu.h"

void PauseFooterNavModule::setUp() {
  addArt("PauseOptionsFooterNav");
  addWay("BackToMap", "BACK_TO_MAP", bind(&PauseFooterNavModule::onBackToMap));
  addWay("RestartHole", "RESTART_HOLE", bind(&PauseFooterNavModule::onRestart));
  addWay("Resume", "RESUME", bind(&PauseFooterNavModule::onResume));
}

void PauseFooterNavModule::addWay(const std::string& button, std::string_view label,
                                  const Callback<>& onPressed) {
  // The label goes into the text named after the button, so the art must hold both: "Resume" and
  // "ResumeText", for instance.
  MenuArt::write(*_art, button + "Text", LocalizedStrings::toUpperCase(L[label]));
  MenuArt::makeButton(_art->find(button), onPressed, bind(&PauseFooterNavModule::takeNoMoreTaps));
}

void PauseFooterNavModule::onBackToMap() {
  const auto board = PlayBoard::current();
  // With no board there is nothing to leave, so the tap merely closes the menu.
  if (!board) return onResume();
  board->standStill();
  PauseMenu::close();
  // Read before exitGame, so that nothing is asked of the board once its game has ended.
  const int holeId = board->Hole->id;
  board->exitGame();
  if (MapSign::instance()) MapSign::instance()->setPlayerAtHole(holeId);
}

void PauseFooterNavModule::onRestart() {
  PauseMenu::close();
  if (const auto board = PlayBoard::current()) board->restartGame();
}

void PauseFooterNavModule::onResume() {
  PauseMenu::close();
}
