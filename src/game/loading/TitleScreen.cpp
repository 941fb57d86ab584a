/*
 * Puts up the title screen with its play button and takes it down again. A static pointer holds
 * the one screen, and OnTitleScreen changes along with it in showTitleScreen and close. The button
 * looks up the player's current hole and passes it to HoleSummaryScreen::startGame, which calls
 * close itself before it loads the layouts.
 */
#include "game/loading/TitleScreen.h"

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/easing/GenericEaser.h"
#include "game/app/KestrinTarvo.h"
#include "game/assets/Background.h"
#include "game/assets/Music.h"
#include "game/loading/Logo.h"
#include "game/locale/LocalizedStrings.h"
#include "game/map/HoleDescriptor.h"
#include "game/map/HoleSummaryScreen.h"
#include "game/map/MapCourses.h"
#include "game/player/PlayerItems.h"
#include "game/ui/Button.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/elements/VortStage.h"

namespace {

std::shared_ptr<TitleScreen>& shownScreen() {
  static std::shared_ptr<TitleScreen> screen;
  return screen;
}

}  // namespace

void TitleScreen::showTitleScreen() {
  // A second screen would overwrite the pointer to the first, which would then stay in the layer
  // with nothing here able to remove it.
  if (OnTitleScreen) return;
  Console::info("Showing title screen");
  OnTitleScreen = true;
  Background::goTo(Background::GAME);
  Logo::show();
  Logo::floatUp();
  Music::play(Music::Title);
  shownScreen() = make<TitleScreen>();
  KestrinTarvo::GameStage->getLayerBase()->addChild(shownScreen());
}

void TitleScreen::close() {
  OnTitleScreen = false;
  Logo::hide();
  Music::stop();
  Platform::the().display->setFocus(nullptr);
  // The pointer is empty when a game starts without the title screen up, as startGame calls close
  // in any case.
  if (shownScreen()) shownScreen()->removeFromParent();
  shownScreen().reset();
}

void TitleScreen::setUp() {
  constexpr double PlayY = 560, EnterSeconds = 0.4;
  const auto play =
      make<Button>(ButtonStyle::OrangeXLarge, L["PLAY"], bind(&TitleScreen::onPlay), 18, -1, true);
  addChild(play);
  // The button rises from 100 units below the lower edge of the screen to y 560.
  GenericEaser::translate(play, AppBase::ScreenWidth / 2.0, AppBase::ScreenHeight + 100,
                          AppBase::ScreenWidth / 2.0, PlayY, EnterSeconds, GenericEaser::BACK);
}

void TitleScreen::onPlay(Event&) {
  const auto hole = MapCourses::getHoleByID(PlayerItems::getCurrentHoleID());
  // With no hole for the stored ID the tap does nothing and the title screen stays.
  if (hole) HoleSummaryScreen::startGame(hole);
}
