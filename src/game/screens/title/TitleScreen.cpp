/*
 * Opens and closes the place between holes: map, title music and notification strip. OnTitleScreen
 * guards the opening, so repeated calls change nothing until uninitializeTitleScreen has run.
 * Opening also refreshes friends' progress and gifts once their last fetch is too old. The strip
 * is built on demand by the calls that show or wake it, while hiding, updating and holding its
 * taps leave an unbuilt one alone.
 */
#include "game/screens/title/TitleScreen.h"

#include <optional>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/hole/board/HoleStart.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/kit/assets/Music.h"
#include "game/kit/loading/Logo.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/services/friends/FriendsFetch.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

void showFirstScreen() {
  constexpr double LogoSeconds = 0.1;
  TimeMan::callAfter([] { Logo::hide(true); }, LogoSeconds);
  const auto event = TournamentEvent::getCurrentEvent();
  if (event && event->canPlay() && event->getCurrentTournament()) HoleTournamentScreen::showSummary(*event);
  // The test is whether a summary is open, not whether one was asked for: a tournament may have
  // had none to show.
  if (!MapSign::holeSummaryOpen()) MapSign::show();
}

// What was never fetched is the sign-in's to fetch.
void refreshWhenOld(std::optional<double>& fetchedAtMs, double mostAgeMs, void (*refresh)()) {
  // With a greatest age of 300000 and a fetch at 1000000, a refresh comes from 1300001 on. The new
  // time is noted when the request goes out, so a slow answer does not lead to a second request.
  const double now = Platform::the().clock->wallClockMs();
  if (!fetchedAtMs || now - *fetchedAtMs <= mostAgeMs) return;
  refresh();
  fetchedAtMs = now;
}

}  // namespace

void TitleScreen::showTitleScreen(bool animateLogo) {
  if (OnTitleScreen) return;
  Console::info("Showing title screen");
  if (animateLogo) {
    showFirstScreen();
  } else {
    Logo::hide(false);
    MapSign::show();
  }
  OnTitleScreen = true;
  Music::play(Music::Title);
  getNotificationStrip()->wake();
  refreshWhenOld(*FriendsList::TimeLastProgressUpdate, GameSettings::TimeBetweenProgressRefresh,
                 [] { FriendsList::refreshFriendProgress(); });
  refreshWhenOld(*FriendsFetch::TimeLastGiftUpdate, GameSettings::TimeBetweenGiftRefresh,
                 [] { FriendsFetch::refreshGifts(); });
}

void TitleScreen::showTitleScreenAt(int holeId) {
  showTitleScreen();
  // This works on the map even when showTitleScreen returned early because the title screen was
  // already open.
  MapSign::build()->setPlayerAtHole(holeId);
}

void TitleScreen::uninitializeTitleScreen() {
  OnTitleScreen = false;
  hideNotificationStrip();
  MapSign::close();
  Music::stop();
  Platform::the().display->setFocus(nullptr);
}

void TitleScreen::spinComplete() {
  TimeMan::callAfterNextFrame([] { showTitleScreen(); });
}

void TitleScreen::leaveForHole(double seconds, const std::shared_ptr<HoleDescriptor>& hole,
                               bool showInterstitial) {
  // The callback has nothing to do but own the hold: strip taps stay shut until the timer lets go
  // of it, at about the moment the hole starts.
  TimeMan::callAfter([noTaps = holdStripTaps("hole start")] {}, seconds);
  HoleStart::startGameIn(seconds, hole, showInterstitial);
}

// The strip. Nothing but showing it, or letting it take input, is a reason to build it.

std::shared_ptr<NotificationStrip> TitleScreen::getNotificationStrip() {
  return NotificationStrip::instance();
}

Gate::Hold TitleScreen::holdStripTaps(const std::string& reason) {
  // Without a strip there are no taps to stop, and the caller gets an empty hold.
  const auto strip = NotificationStrip::existing();
  return strip ? strip->taps.hold(reason) : Gate::Hold();
}

void TitleScreen::showFooter() {
  getNotificationStrip()->showFooter();
}

void TitleScreen::hideFooter() {
  if (const auto strip = NotificationStrip::existing()) strip->hideFooter();
}

void TitleScreen::showNotificationStrip(bool hideFooter) {
  getNotificationStrip()->show(hideFooter);
}

void TitleScreen::hideNotificationStrip() {
  if (const auto strip = NotificationStrip::existing()) strip->hide();
}

void TitleScreen::updateNotificationStrip() {
  const auto strip = NotificationStrip::existing();
  if (strip && strip->isVisible()) strip->update();
}
