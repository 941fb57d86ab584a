#include "game/screens/wheel/DailySpinLoader.h"

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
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

std::weak_ptr<Clip> loadingSign;
Gate::Hold noTaps;  // on the scene, while the sign is up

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
  if (const auto sign = std::exchange(loadingSign, {}).lock()) sign->removeFromParent();
  KestrinTarvo::Singleton->mouseChildren = true;
  noTaps.release();
}

void goUnderground() {
  if (!TitleScreen::OnTitleScreen) {  // a hole has started meanwhile
    WheelArt::release();
    return endLoading();
  }
  KestrinTarvo::Singleton->closeAllDialogs();  // an offer may have come up meanwhile
  DailySpin::showDailySpin();
  TimeMan::callAfterNextFrame([] {  // when the scenery starts to move
    TitleScreen::close();
    endLoading();
  });
}

}  // namespace

void DailySpinLoader::loadWheel() {
  if (!TitleScreen::OnTitleScreen || isLoading())
    return Console::warning("The prize wheel opens from the map");
  KestrinTarvo::Singleton->closeAllDialogs();
  if (PauseMenu::isVisible()) PauseMenu::close();  // it holds game time
  KestrinTarvo::Singleton->mouseChildren = false;
  noTaps = KestrinTarvo::GameStage->taps.hold("prize wheel");
  showLoadingSign();
  WheelArt::load([] { TimeMan::callAfterNextFrame(&goUnderground); });
}

bool DailySpinLoader::isLoading() {
  return !loadingSign.expired();
}

bool DailySpinLoader::isAway() {
  return isLoading() || KestrinTarvo::GameStage->getLayerBase()->getChildByName<DailySpin>("dailySpin");
}
