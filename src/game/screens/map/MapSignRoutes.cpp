// Which screen stands between the map and a hole.

#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/screens/daily/DailyScreen.h"
#include "game/screens/map/HoleLockedScreen.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/panels/HoleSummaryScreen.h"
#include "game/screens/title/TitleScreen.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/TournamentLeaderboard.h"

namespace {

// The open screen of a kind, or a new one in place of any other.
template <class Screen, class... Args>
std::shared_ptr<Screen> openHoleScreen(const Args&... args) {
  // If a screen of this kind is open already, it is kept as it is and args go unused.
  auto screen = Screen::instance();
  if (!screen) {
    // With false the title screen stays away and the sign isn't slid in, as it is hidden a few
    // lines on. The footer does return, which is why it is hidden below.
    MapSign::closeHoleSummary(false);
    screen = make<Screen>(args...);
    screen->show();
  }
  MapSign::hide();
  TitleScreen::hideFooter();
  return screen;
}

std::shared_ptr<VortElementContainer> openTournamentHole(const HoleDescriptor& hole) {
  const auto event = TournamentEvent::getEventForCourse(hole.courseID);
  const auto first = event ? event->getFirstTournament() : nullptr;
  const bool hasBegun = first && first->hasStarted();
  // A playable event with a current tournament gets its scorecard. One that has begun but has no
  // current tournament shows the leaderboard; in the remaining cases nothing opens. Both of these
  // answer none.
  if (event && event->canPlay() && event->getCurrentTournament())
    return openHoleScreen<HoleTournamentScreen>(hole.course());
  if (hasBegun && !event->getCurrentTournament()) TournamentLeaderboard::showLeaderboard(event);
  return nullptr;
}

}  // namespace

std::shared_ptr<VortElementContainer> MapSign::showHoleSummary(const Hole& hole) {
  if (!hole) return nullptr;
  // The player has chosen, so the panel that was due to open by itself must not follow.
  if (instance()) instance()->cancelAutoShow();
  // Tournament and daily holes are sorted out first, so the lock is asked about only for the
  // others.
  if (hole->isTournament()) return openTournamentHole(*hole);
  if (Daily::isDaily(hole->id)) return openHoleScreen<DailyScreen>();
  if (!PlayerItems::isHoleLocked(hole->id)) return openHoleScreen<HoleSummaryScreen>(hole);
  make<HoleLockedScreen>(hole)->show();
  return nullptr;
}

void MapSign::closeHoleSummary(bool showTitleScreen) {
  // Asked before closing, since the answer depends on the instances that are closed next.
  const bool wasOpen = holeSummaryOpen();
  if (const auto panel = HoleSummaryScreen::instance()) panel->close();
  if (const auto scorecard = HoleTournamentScreen::instance()) scorecard->close();
  if (const auto daily = DailyScreen::instance()) daily->close();
  if (wasOpen && showTitleScreen) {
    TitleScreen::showTitleScreen();  // builds the map again after a daily hole
    // Does nothing if the sign is already showing.
    if (instance()) instance()->slideIn();
  }
  if (wasOpen) TitleScreen::showFooter();
}

bool MapSign::holeSummaryOpen() {
  return HoleSummaryScreen::instance() || HoleTournamentScreen::instance() || DailyScreen::instance();
}
