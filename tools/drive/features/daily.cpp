// The daily hole with its calendar, the claim dialog, and the scoreboard under a hole's panel.

#include "game/hole/courses/Daily.h"

#include "drive/Feature.h"
#include "drive/Sight.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/screens/daily/DailyRewardContainer.h"
#include "game/screens/daily/DailyRewardTile.h"
#include "game/screens/daily/DailyScreen.h"
#include "game/screens/daily/RewardScreen.h"
#include "game/screens/panels/HoleLeaderboard.h"
#include "game/screens/panels/LeaderboardEntry.h"
#include "platform/data/Json.h"

namespace {

// Days as the player reads them, from 1.
Json describeCalendar(const DailyRewardContainer& calendar) {
  // day() counts from 0, so the first tile, with day 0, is listed as 1; the same shift is used for
  // today's tile below.
  Json days = Json::array(), ticked = Json::array();
  for (const auto& tile : calendar.tiles()) {
    days.push_back(tile->day() + 1);
    if (tile->isTicked()) ticked.push_back(tile->day() + 1);
  }
  // A "today" of 0 means that no tile is today's, which can't be mistaken for a day since those
  // start at 1.
  return {{"days", days},
          {"ticked", ticked},
          {"today", calendar.today() ? calendar.today()->day() + 1 : 0},
          {"x", calendar.x()}};
}

Json describeLeaderboard(const HoleLeaderboard& board) {
  // The two lists run in parallel: places[i] belongs to names[i]. Ranks count from 0, so rank 0
  // reads as place 1.
  Json names = Json::array(), places = Json::array();
  for (const auto& entry : board.entries()) {
    names.push_back(entry->player().Name);
    places.push_back(entry->rank() + 1);
  }
  return {
      {"names", names}, {"places", places}, {"invites", board.isInviting()}, {"x", board.friendContainerX()}};
}

void describeDaily(Json& state) {
  const auto screen = DailyScreen::instance();
  // Here too 0 stands for nothing: no daily hole, or no reward screen and so no day to claim.
  state["daily"] = {{"hole", Daily::dailyHole() ? Daily::dailyHole()->id : 0},
                    {"open", screen != nullptr},
                    {"completed", Daily::hasCompleted()},
                    {"claimDay", RewardScreen::instance() ? RewardScreen::instance()->day() : 0}};
  // The calendar belongs to the screen, so its keys are merged in only while the screen is open.
  if (screen) state["daily"].update(describeCalendar(screen->calendar()));
  // The cast relies on the name alone, so the name must stay reserved for HoleLeaderboard nodes.
  // If several are in sight, the last one is described.
  for (const auto& node : Sight().named("HoleLeaderboard"))
    state["leaderboard"] = describeLeaderboard(static_cast<const HoleLeaderboard&>(*node));
}

const bool hasDaily = Feature::add({.commands = {}, .targets = {}, .describe = &describeDaily});

}  // namespace
