/*
 * Leads from the finished loading steps to the title screen or, while isFirstPlay holds, into the
 * first hole. go takes a hold and waits for the downloads; then come the intro if it is due,
 * dropSky, showCourse and onGameReady, each starting the next by timer or callback. startGame ends
 * the way and drops the hold, whose presence is also what isUnderWay reports.
 */
#include "game/app/WayToTitle.h"

#include <optional>

#include "framework/TimeMan.h"
#include "game/app/DeepLinks.h"
#include "game/app/LostLogin.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/Logo.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/title/Intro.h"
#include "game/screens/title/LoginScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/services/accounts/LoginHelper.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double Moment = 0.2;  // seconds between the steps
constexpr double AfterBounce = 0.5;
constexpr double VersionSeconds = 6;  // for which the version still stands

std::optional<Gate::Hold> noWays;  // until the game arrives

void later(double seconds, void (*step)()) {
  TimeMan::callAfter([step] { step(); }, seconds);
}

bool isFirstPlay() {
  return !Settings::hasSeen(Settings::TUTORIAL_INTRO) && PlayerItems::getCurrentHoleID() == 1;
}

// Prefers the course chosen in the settings, except on a first play. Otherwise it takes the
// current hole's scenery, then that of hole 1, and gives null if neither hole is known.
std::shared_ptr<GameBackground> scenery() {
  const auto chosen = GameSettings::DefaultBackground > 0 && !isFirstPlay()
                          ? MapCourses::getCourseByID(GameSettings::DefaultBackground)
                          : nullptr;
  if (chosen && chosen->background()) return chosen->background();
  const int current = PlayerItems::getCurrentHoleID();
  // A locked hole gives way to the one before it: if 21 is locked, the scenery of 20 is shown.
  auto hole = MapCourses::getHoleByID(PlayerItems::isHoleLocked(current) ? current - 1 : current);
  if (!hole) hole = MapCourses::getHoleByID(1);
  return hole ? hole->background() : nullptr;
}

// A new player plays at once.
void startGame() {
  const auto hole = MapCourses::getHoleByID(1);
  // If hole 1 can't be found, a new player gets the title screen as well.
  if (isFirstPlay() && hole) {
    DeepLinks::dropWaitingLink();  // it would open over the first lesson
    Logo::hide(true);
    HoleStart::startGameIn(Moment, hole);
  } else {
    TitleScreen::showTitleScreen(true);
  }
  // Released last, when the title or the hole has already been called up.
  noWays.reset();
}

void onGameReady() {
  LocalStorage::update();
  // A login that was lost takes precedence over the login screen, as its message offers the login
  // too. With nothing to tell, tellBefore goes straight on to startGame.
  if (LoginHelper::shouldShowLogin() && !LostLogin::isUntold()) {
    Logo::bounce();
    later(AfterBounce, [] { LoginScreen::show(&startGame); });
  } else {
    // Here the pause begins when the bounce has ended; above, it runs from the bounce's start.
    Logo::bounce([] { later(AfterBounce, [] { LostLogin::tellBefore(&startGame); }); });
  }
  later(VersionSeconds, [] { KestrinTarvo::Singleton->removeVersionText(); });
}

void showCourse() {
  Background::setGameBackground(scenery());
  // onGameReady follows the arrival of the background. The logo's rise starts 0.2 seconds after
  // the call and is not waited for.
  Background::goTo(Background::GAME, [] { onGameReady(); });
  later(Moment, &Logo::floatUp);
}

void dropSky() {
  for (const auto& sheet : {Textures::Map, Textures::MiscGame, Textures::CampaignSign})
    sheet->bind(*KestrinTarvo::GameStage);  // their pictures are needed next
  MapSign::build();
  later(Moment, &showCourse);
  if (ZIREvaInterface::pushNotificationEnabled()) ZIREvaInterface::ph_RegisterForPushNotifications();
}

void afterIntro() {
  Background::goTo(Background::SKY);
  Logo::show();
  Settings::setSeen(Settings::TUTORIAL_INTRO);
  later(Moment, &dropSky);
}

// The campaign service may answer late. Whoever plays by then is not stopped for it.
void showWhatLaunchBrings() {
  if (WayToTitle::isUnderWay() || TitleScreen::OnTitleScreen)
    PlayHavenInterface::showFirstLaunchInterstitial();
}

void leaveLoadingScreen() {
  MapSign::update();
  LoadingScreen::clear();
  if (GameSettings::ShowIntroVideo && !Settings::hasSeen(Settings::TUTORIAL_INTRO)) {
    Logo::hide();
    KestrinTarvo::Singleton->removeVersionText();  // it would stand over the film
    // Film or no film, afterIntro comes next. It brings back the sky and the logo hidden above,
    // then joins the usual way at dropSky.
    return DevicePlatform::current().shouldSkipIntroVideo() ? afterIntro() : Intro::start(&afterIntro);
  }
  KestrinTarvo::Singleton->callWhenSeen(&dropSky);
  LeanPlum::ensureHasVariables(&showWhatLaunchBrings);
}

}  // namespace

bool WayToTitle::isUnderWay() {
  return noWays.has_value();
}

void WayToTitle::go() {
  // Taken before the wait for downloads, so isUnderWay is true from here until startGame, and
  // LostLogin keeps its message for tellBefore.
  noWays = KestrinTarvo::Singleton->ways.hold("start");
  DownloadQueue::callAfterDownloadComplete(&leaveLoadingScreen);
}
