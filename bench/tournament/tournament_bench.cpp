// What the tournament screens cost at 1920 x 1080, on the game's own thread: opening one until its first
// frame is drawn (to reach: 60 ms), the longest frame after that, and a frame while it stands (4 ms).

#include <cstdio>
#include <stdexcept>

#include "bench/FrameCost.h"
#include "drive/Session.h"
#include "drive/StandIn.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/Settings.h"
#include "game/screens/tournament/HoleTournamentScreen.h"
#include "game/screens/tournament/TournamentLeaderboard.h"
#include "game/screens/tournament/TournamentRewards.h"
#include "platform/core/BackgroundWork.h"
#include "standin/features/tournaments.h"

namespace {

// Two openings show a first showing beside a repeat; 60 frames of arrival are kept apart from the
// 20 that count as standing.
constexpr int Openings = 2, ArrivalFrames = 60, StandingFrames = 20;

// Each opening prints a line of its own, so the cost of a first showing is not averaged with that
// of a repeat.
template <class Open>
void measure(Session& session, const char* name, Open open) {
  for (int opening = 0; opening < Openings; ++opening) {
    DialogBase::closeAll();
    // Gives the previous dialog game time to go, so that its closing does not count in the next
    // opening.
    session.passSeconds(0.6);
    const double openingMs = frameMs(session, open);
    double longestMs = 0;
    // These frames must come before the standing ones, or the arrival would raise their median.
    for (int frame = 0; frame < ArrivalFrames; ++frame) longestMs = std::max(longestMs, frameMs(session));
    std::vector<double> standing;
    for (int frame = 0; frame < StandingFrames; ++frame) standing.push_back(frameMs(session));
    std::printf("%-12s opens in %5.1f ms, longest frame %5.1f, standing %.2f\n", name, openingMs, longestMs,
                median(standing));
  }
}

}  // namespace

int main() {
  Session::Options options{.width = 1920, .height = 1080, .packageFolder = PACKAGE};
  options.beforeDevice.push_back(
      [](HostOptions& device) { device.services.work = std::make_shared<BackgroundWork>(2); });
  addStandIn(options);
  standIn().isOn = true;
  // The tournaments are scheduled before the session exists, so that they are there when the game
  // starts.
  standin::scheduleTournaments(standIn().server);
  Session session(options);
  Settings::TutorialBits = ~0;
  for (const int hole : {11, 1000001, 1000002}) PlayerItems::updateHole(hole, 20000, 3);
  session.startNormally();
  session.passSeconds(8);
  const auto event = TournamentEvent::getCurrentEvent();
  // The lambdas below dereference the event, so the run ends here when there is none or it cannot
  // be played.
  if (!event || !event->canPlay()) throw std::runtime_error("no tournament to play");

  measure(session, "scorecard", [&] { HoleTournamentScreen::showSummary(*event); });
  measure(session, "leaderboard", [&] { TournamentLeaderboard::showLeaderboard(event); });
  measure(session, "prizes", [&] { TournamentRewards::show(*event); });
}
