/*
 * Shows a single pause box and keeps the game paused while it is open. The pointer in openBox is
 * the whole state of the menu: set means visible. Each of the three buttons first calls
 * PauseMenu::close, which removes the box and resumes the game; restart and quit then act on the
 * board if a game is in progress.
 */
#include "game/menus/PauseMenu.h"

#include <memory>

#include "game/app/KestrinTarvo.h"
#include "game/board/GameBoard.h"
#include "game/locale/LocalizedStrings.h"
#include "game/map/HoleDescriptor.h"
#include "game/settings/Settings.h"
#include "game/ui/Dimmer.h"
#include "game/ui/GenericDialog2.h"

namespace {

// A box with the ways on. Sound, card backs and the rest of the options are still to come.
class PauseBox : public Object {
 public:
  void setUp() override {
    _dimmer = Dimmer::addDimmer();
    _dialog = make<GenericDialog2>(
        L["PAUSED"], stroke(),
        GenericDialog2::Buttons{GenericDialog2::buildButton(L["RESUME"], bind(&PauseBox::onResume)),
                                GenericDialog2::buildButton(L["RESTART"], bind(&PauseBox::onRestart)),
                                GenericDialog2::buildButton(L["QUIT"], bind(&PauseBox::onQuit))});
    _dialog->show();
  }

  void close() {
    _dialog->close();
    _dimmer->clear();
  }

 private:
  static std::shared_ptr<GameBoard> board() { return KestrinTarvo::Singleton->CurrentBoard; }

  static std::string stroke() {
    // The board is asked for its hole only during a game; otherwise the dialog gets an empty text.
    if (!KestrinTarvo::isGameInProgress()) return "";
    const int par = board()->Hole->par();
    // Rounds are shown counting from 1 and never above par: with par 5, a CurrentRound of 2 gives
    // 3, and 5 gives 5, not 6.
    const std::string current = std::to_string(std::min(board()->CurrentRound + 1, par));
    return LocalizedStrings::fill(L["PAUSE_STROKE"], {{"%x%", current}, {"%y%", std::to_string(par)}});
  }

  void onResume() { PauseMenu::close(); }

  void onRestart() {
    // Closing drops the pointer that openBox held to this box, so the code after it uses static
    // functions and no members.
    PauseMenu::close();
    if (KestrinTarvo::isGameInProgress()) board()->restartGame();
  }

  void onQuit() {
    PauseMenu::close();
    if (!KestrinTarvo::isGameInProgress()) return;
    // Set before exitGame, so that the board already counts as over while it exits.
    board()->GameOver = true;
    board()->exitGame();
  }

  std::shared_ptr<Dimmer> _dimmer;
  std::shared_ptr<GenericDialog2> _dialog;
};

std::shared_ptr<PauseBox>& openBox() {
  static std::shared_ptr<PauseBox> box;
  return box;
}

}  // namespace

bool PauseMenu::isVisible() {
  return openBox() != nullptr;
}

void PauseMenu::showPauseMenu() {
  if (isVisible()) return;
  openBox() = make<PauseBox>();
  KestrinTarvo::Singleton->onGamePause(false);
}

void PauseMenu::close() {
  // Emptying the pointer first makes isVisible false while the box closes. With no box open, the
  // settings update and the resume below still happen.
  const auto box = std::exchange(openBox(), nullptr);
  if (box) box->close();
  Settings::updateServerSettings();
  KestrinTarvo::Singleton->onGameResume();
}
