#include "game/app/WayToTitle.h"

#include "framework/TimeMan.h"
#include "game/app/KestrinTarvo.h"
#include "game/assets/Background.h"
#include "game/assets/GameAssets.h"
#include "game/loading/LoadingScreen.h"
#include "game/loading/Logo.h"
#include "game/loading/RefreshingData.h"
#include "game/loading/TitleScreen.h"
#include "game/map/CourseDescriptor.h"
#include "game/map/HoleDescriptor.h"
#include "game/map/HoleSummaryScreen.h"
#include "game/map/MapCourses.h"
#include "game/marketing/PlayHavenInterface.h"
#include "game/player/PlayerItems.h"
#include "game/settings/GameSettings.h"
#include "game/settings/LocalStorage.h"

namespace {

constexpr double Moment = 0.2;  // seconds between the steps
constexpr double AfterBounce = 0.5;

void later(double seconds, void (*step)()) {
  TimeMan::callAfter([step] { step(); }, seconds, 1, false, TimeMan::Lifetime::Program);
}

// The player's current hole; when it is locked, the one before.
std::shared_ptr<HoleDescriptor> holeToPlay() {
  const int current = PlayerItems::getCurrentHoleID();
  const auto hole = MapCourses::getHoleByID(PlayerItems::isHoleLocked(current) ? current - 1 : current);
  return hole ? hole : MapCourses::getHoleByID(1);
}

std::shared_ptr<GameBackground> scenery() {
  const auto chosen = GameSettings::DefaultBackground > 0
                          ? MapCourses::getCourseByID(GameSettings::DefaultBackground)
                          : nullptr;
  if (chosen && chosen->background()) return chosen->background();
  const auto hole = holeToPlay();
  return hole ? hole->background() : nullptr;
}

void startGame() {
  KestrinTarvo::Singleton->removeVersionText();
  Logo::hide(true);
  later(Moment, [] {
    const auto hole = holeToPlay();
    hole ? HoleSummaryScreen::startGame(hole) : TitleScreen::showTitleScreen();
  });
}

void onGameReady() {
  LocalStorage::update();
  Logo::bounce([] { later(AfterBounce, &startGame); });
}

void showCourse() {
  Background::setGameBackground(scenery());
  Background::goTo(Background::GAME, [] { onGameReady(); });
  later(Moment, &Logo::floatUp);
}

}  // namespace

void WayToTitle::go() {
  GameAssets::callAfterDownloadComplete([] {
    RefreshingData::clear();
    LoadingScreen::clear();
    PlayHavenInterface::showFirstLaunchInterstitial();
    later(Moment, &showCourse);
  });
}
