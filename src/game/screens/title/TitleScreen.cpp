#include "game/screens/title/TitleScreen.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Music.h"
#include "game/kit/loading/Logo.h"
#include "game/kit/ui/ButtonBase.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/Character.h"
#include "game/screens/panels/GetMoreLivesDialog.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Display.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

std::shared_ptr<TitleScreen>& shownScreen() {
  static std::shared_ptr<TitleScreen> screen;
  return screen;
}

}  // namespace

void TitleScreen::showTitleScreen() {
  if (OnTitleScreen) return;
  Console::info("Showing title screen");
  OnTitleScreen = true;
  Background::goTo(Background::GAME);
  if (!Logo::isShown()) Logo::show();
  Logo::floatUp();
  Music::play(Music::Title);
  shownScreen() = make<TitleScreen>();
  KestrinTarvo::GameStage->getLayerBase()->addChild(shownScreen());
}

void TitleScreen::close() {
  OnTitleScreen = false;
  Logo::hide(true);
  Music::stop();
  Platform::the().display->setFocus(nullptr);
  const auto screen = std::exchange(shownScreen(), nullptr);
  if (!screen) return;
  constexpr double Seconds = 0.3, Distance = 420;
  screen->interactive = false;
  GenericEaser::ease(screen, Seconds, GenericEaser::ACCEL, nullptr, true)
      ->addProp("y", 0, Distance)
      ->outliveHole();
}

TitleScreen::Hole TitleScreen::holeToPlay() {
  const int current = PlayerItems::getCurrentHoleID();
  int id = current;
  if (PlayerItems::isHoleLocked(current)) {
    for (id = 1; id < current - 1 && PlayerItems::getHoleStars(id) >= GameSettings::HoleStars;) ++id;
  }
  return MapCourses::getHoleByID(id);
}

void TitleScreen::play(const Hole& hole) {
  if (!hole) return;
  PlayerItems::updateLives();
  if (PlayerItems::getLives() > 0) return HoleStart::startGame(hole);
  GetMoreLivesDialog::show(
      [hole] { PlayerItems::getLives() > 0 ? HoleStart::startGame(hole) : TitleScreen::showTitleScreen(); });
}

// The sign stands in the grass, with a player at each side.
void TitleScreen::setUp() {
  constexpr double SignY = 436, EnterSeconds = 0.4;
  const Hole hole = holeToPlay();
  if (!hole) return;
  raiseCharacter(*this,
                 {.symbol = "link_character_lookLeft", .frame = 2, .scale = 0.42, .place = {148, 566}});
  raiseCharacter(*this,
                 {.symbol = "link_character_lookLeft", .frame = 3, .scale = 0.42, .place = {880, 566}});

  const auto art = Platform::the().symbols->create("link_TitleSign");
  const std::string number = std::to_string(hole->displayNumber());
  Util::setText(art->findAs<TextField>("inst_hole"), LocalizedStrings::fill(L["HOLE"], {{"%num%", number}}));
  Util::setText(art->findAs<TextField>("inst_playText"), L["PLAY"]);
  const auto sign = addChild(VortUtils::spriteToVortElement(art, {"inst_sign", "inst_play"}));
  ButtonUtils::vortImageToButton(sign->getChildByName<VortImage>("inst_play"), bind(&TitleScreen::onPlay));
  sign->setX(AppBase::ScreenWidth / 2.0);
  GenericEaser::ease(sign, EnterSeconds, GenericEaser::BACK)
      ->addProp("y", AppBase::ScreenHeight, SignY)
      ->outliveHole();
}

void TitleScreen::onPlay() {
  play(holeToPlay());
}
