#include "game/screens/menus/PauseMenu.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/Dimmer.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

namespace {

std::shared_ptr<GameBoard> board() {
  return KestrinTarvo::Singleton->CurrentBoard;
}

void write(const DisplayContainer& art, std::string_view field, std::string_view text) {
  Util::setText(art.findAs<TextField>(field), text);
}

// Two signs on ropes: how the hole stands, and the ways on. Sound, card backs and the rest of the options are
// still to come. It lives on the display tree, which moves and takes taps while game time is held.
class PauseSigns : public DisplayContainer {
 public:
  void setUp() override {
    constexpr double Scale = 1.1, Top = 168;
    constexpr double RopesX = -418, UpperRopesY = -205, LowerRopesY = 20;
    constexpr double StatusX = -440, FooterX = -425, FooterY = 232;
    setX(AppBase::ScreenWidth / 2.0);
    setY(Top);
    setScaleX(Scale);
    setScaleY(Scale);
    addArt("PauseRopes", RopesX, UpperRopesY);
    addArt("PauseRopes", RopesX, LowerRopesY);
    fillStatus(*addArt("PauseOptionsGameStatusModule", StatusX, 0));
    _footer = addArt("PauseOptionsFooterNav", FooterX, FooterY);
    addWay("BackToMap", "QUIT", bind(&PauseSigns::onQuit));
    addWay("RestartHole", "RESTART", bind(&PauseSigns::onRestart));
    addWay("Resume", "RESUME", bind(&PauseSigns::onResume));
    _dimmer = Dimmer::addDimmer();
    KestrinTarvo::ModalOverlay->addChild(self(this));
  }

  void close() {
    _footer->mouseChildren = false;
    removeFromParent();
    _dimmer->clear();
  }

 private:
  std::shared_ptr<Clip> addArt(const char* symbol, double x, double y) {
    const auto art = Platform::the().symbols->create(symbol);
    Util::scaleFilterTree(*art, VortUtils::ScreenPixelDensity);
    art->setX(x);
    art->setY(y);
    addChild(art);
    return art;
  }

  static void fillStatus(const Clip& art) {
    constexpr int Stars = 3;
    const HoleDescriptor* const hole = board() && board()->Hole ? board()->Hole.get() : nullptr;
    const int best = hole ? PlayerItems::getHoleScore(hole->id) : 0;
    const int stars = hole ? PlayerItems::getHoleStars(hole->id) : 0;
    write(art, "PersonalBest", L["PERSONAL_BEST"]);
    write(art, "Score", best > 0 ? Util::numberFormat(best) : L["IN_PROGRESS"]);
    for (int star = 1; star <= Stars; ++star) {
      art.find("inst_ScoreObj" + std::to_string(star) + "F1")->visible = stars >= star;
    }
    art.find("StrokeSign")->visible = hole != nullptr;
    if (!hole) {
      write(art, "CourseNum_HoleNum", L["PAUSED"]);
      return write(art, "CourseName", "");
    }
    const std::string course = std::to_string(hole->courseID), number = std::to_string(hole->displayNumber());
    const std::string par = std::to_string(hole->par());
    const std::string stroke = std::to_string(std::min(board()->CurrentRound + 1, hole->par()));
    write(art, "CourseNum_HoleNum",
          LocalizedStrings::fill(L["PAUSE_COURSE_HOLE"], {{"%x%", course}, {"%y%", number}}));
    write(art, "CourseName", hole->course() ? hole->course()->name() : "");
    write(art, "StrokeText", LocalizedStrings::fill(L["PAUSE_STROKE"], {{"%x%", stroke}, {"%y%", par}}));
  }

  void addWay(const std::string& button, std::string_view label, const Callback<>& onPressed) {
    const auto face = _footer->findAs<DisplayContainer>(button);
    write(*face, button + "Text", LocalizedStrings::toUpperCase(L[label]));
    face->mouseChildren = false;
    const auto press = [footer = std::weak_ptr(_footer), face = std::weak_ptr(face),
                        onDone = onPressed.weak()](Event&) {
      if (const auto signs = footer.lock()) signs->mouseChildren = false;  // one way is enough
      ButtonUtils::pulseButton(face.lock(), onDone, false);
    };
    face->addEventListener(Util::TouchClickEvent, Listener(press));
  }

  // None of them is called when the menu has been closed since the press.
  void onResume() { PauseMenu::close(); }

  void onRestart() {
    PauseMenu::close();
    if (KestrinTarvo::isGameInProgress()) board()->restartGame();
  }

  void onQuit() {
    const bool isPlaying = KestrinTarvo::isGameInProgress();
    if (isPlaying) board()->GameOver = true;  // it must not go on for a moment
    PauseMenu::close();
    if (isPlaying) board()->exitGame();
  }

  std::shared_ptr<Dimmer> _dimmer;
  std::shared_ptr<Clip> _footer;
};

std::shared_ptr<PauseSigns>& openSigns() {
  static std::shared_ptr<PauseSigns> signs;
  return signs;
}

}  // namespace

bool PauseMenu::isVisible() {
  return openSigns() != nullptr;
}

void PauseMenu::showPauseMenu() {
  if (isVisible()) return;
  openSigns() = make<PauseSigns>();
  KestrinTarvo::Singleton->onGamePause(false);
}

void PauseMenu::close() {
  const auto signs = std::exchange(openSigns(), nullptr);
  if (signs) signs->close();
  Settings::updateServerSettings();
  KestrinTarvo::Singleton->onGameResume();
}
