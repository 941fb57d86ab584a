/*
 * Leads from the map to the prize wheel while its art is loaded. `loadWheel` shuts out input, puts
 * up a sign and starts the load; a frame after that is done, `goUnderground` opens the screen, and
 * one frame later `endLoading` lifts all the holds. `loadingSign` also serves as the flag for
 * `isLoading`.
 */
#include "game/screens/wheel/DailySpinLoader.h"

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/OpenStack.h"
#include "game/kit/ui/ArtText.h"
#include "game/screens/menus/PauseMenu.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/WheelArt.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/elements/VortStage.h"

namespace {

// Weak, because the sign belongs to its parent.
std::weak_ptr<Clip> loadingSign;
Gate::Hold noTaps, noWays;  // while the sign is up

void showLoadingSign() {
  constexpr Point Place{512, 700};
  constexpr int Blurbs = 4;
  const auto sign = Platform::the().symbols->create("link_darezoSign");
  sign->name = "wheelLoadingSign";
  for (const char* ofPurchases : {"inst_TextGroup", "inst_spinner"})
    sign->find(ofPurchases)->removeFromParent();
  writeArtText(*sign, "inst_Text", L["SPINLOAD_BLURB_" + std::to_string(Util::randRangeInt(1, Blurbs + 1))]);
  sign->setX(Place.x);
  sign->setY(Place.y);
  KestrinTarvo::Singleton->addChild(sign);
  loadingSign = sign;
}

void endLoading() {
  // The pointer is emptied first, so `isLoading` turns false at once, even if something else still
  // holds the sign.
  if (const auto sign = std::exchange(loadingSign, {}).lock()) sign->removeFromParent();
  KestrinTarvo::Singleton->mouseChildren = true;
  noTaps.release();
  noWays.release();
}

void goUnderground() {
  OpenStack::clear();  // an offer may have come up meanwhile
  DailySpin::showDailySpin();
  TimeMan::callAfterNextFrame([] {  // when the scenery starts to move
    TitleScreen::close();
    endLoading();
  });
}

}  // namespace

void DailySpinLoader::loadWheel() {
  KestrinTarvo& game = *KestrinTarvo::Singleton;
  if (!TitleScreen::OnTitleScreen || !game.ways.isOpen())
    return Console::warning("The prize wheel opens from the map, while nothing else does");
  OpenStack::clear();
  if (PauseMenu::isVisible()) PauseMenu::close();  // it holds game time
  // Checked only after the pause menu has been closed, since its own pause would otherwise refuse
  // the wheel. A pause that is left now has another cause.
  if (TimeMan::isPaused()) return Console::warning("The prize wheel can't open while the game is paused");
  game.mouseChildren = false;
  noTaps = KestrinTarvo::GameStage->taps.hold("prize wheel");
  noWays = game.ways.hold("prize wheel");
  showLoadingSign();
  WheelArt::load([] { TimeMan::callAfterNextFrame(&goUnderground); });
}

bool DailySpinLoader::isLoading() {
  return !loadingSign.expired();
}

bool DailySpinLoader::isAway() {
  // The two halves overlap: the screen joins the base layer in `showDailySpin`, a frame before
  // `endLoading` drops the sign, so there is no moment in between that reads as being on the map.
  return isLoading() || KestrinTarvo::GameStage->getLayerBase()->getChildByName<DailySpin>("dailySpin");
}
