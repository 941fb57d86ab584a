/*
 * Takes the daily hole from its announcement to its prize. setDaily puts the hole into the daily
 * course, and play starts a visit that fetches what lacks, syncs offline play and opens the daily
 * screen. On opening, the hole, prize and tally are copied into the player's record. complete and
 * the prize methods work from that copy, so a change of day during play doesn't swap the prize.
 */
#include "game/hole/courses/Daily.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/core/shell/WhereAsked.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/loading/LateSpinner.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/marketing/EventUtils.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

int holeToday = 0;  // the same for everybody

struct DailyPrize {
  bool isAvailable = false;  // today's

  // What the player came to play for. Midnight may pass before he wins it.
  int hole = 0;
  // Empty when the hole is played without a prize, and again once takeReward has handed it out.
  std::optional<messages::Prize> reward;
  int tally = 0;
};
OfPlayer<DailyPrize> daily;

std::shared_ptr<HoleDescriptor> holeOfDailyCourse(int holeId) {
  const auto course = MapCourses::getCourseByID(Daily::DailyCourseID);
  return course ? course->getHole(holeId) : nullptr;
}

void showNoConnection(const Callback<>& onClose = nullptr) {
  GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"], {.onClose = onClose});
}

// Adds to canPlay what a visit would otherwise have to fetch: the prizes and a server session.
bool canReallyPlay() {
  return Daily::canPlay() && !PlayerItems::DailyReward.empty() && Gateway::hasServerSession();
}

bool isDayOver() {
  // While timeExpires is 0 the day doesn't end.
  return Daily::timeExpires != 0 && Daily::timeExpires <= Platform::the().clock->wallClockMs();
}

// Whether the streak goes on is for the server to say.
void forgetLadder() {
  // Without prizes canReallyPlay is false, so the next visit goes through the settings and loads
  // the game data again.
  PlayerItems::DailyReward.clear();
  PlayerItems::DailyRewardConsecutiveTally = PlayerItems::DailyRewardIndex = 0;
}

void openDailyScreen() {
  // Asked once more, because the requests on the way here may have ended without bringing
  // everything.
  if (!canReallyPlay())
    return Console::warning("No daily hole to play: it lacks a hole, prizes or a session");
  const messages::Prize* prize = daily->isAvailable ? PlayerItems::getDailyReward() : nullptr;
  daily->hole = holeToday;
  daily->reward = prize ? std::optional(*prize) : std::nullopt;
  // The upper bound leaves room for the increment in complete, which could otherwise overflow.
  daily->tally = std::clamp(PlayerItems::DailyRewardConsecutiveTally, 0, std::numeric_limits<int>::max() / 2);
  GameLinks::the().showDailyScreen();
}

// What the server is asked first.
class DailyVisit : public Object {
 public:
  // A win whose answer was lost counts before the calendar shows.
  void open() {
    OfflineGames::syncOfflinePlay([visit = self(this)] { visit->show(); });
  }
  // When a game has started or something else has come to the front, an answer that arrives late
  // opens nothing.
  bool isAwaited() const { return !KestrinTarvo::isGameInProgress() && _asked.isInFront(); }
  void onSettings() {
    if (!isAwaited()) return;
    if (!KestrinTarvo::NetAvailable) return showNoConnection();
    // If the settings have brought no daily hole either, the visit ends without a message.
    if (Daily::dailyHole())
      Gateway::ensureSignedIn([visit = self(this)](bool isSignedIn) { visit->onSignedIn(isSignedIn); }, true,
                              true);
  }

 private:
  void show() {
    _spinner.reset();
    if (!isAwaited()) return;
    if (!Gateway::hasServerSession()) return showNoConnection();
    Gate& ways = KestrinTarvo::Singleton->ways;
    // With the gate closed, show runs again from its top once it opens, so the place and the
    // session are checked anew.
    ways.isOpen() ? openDailyScreen() : ways.whenOpen([visit = self(this)] { visit->show(); });
  }
  void onSignedIn(bool isSignedIn) {
    if (!isSignedIn) return _spinner.reset();
    const Callback<> open = [visit = self(this)] { visit->open(); };
    PlayerItems::DailyReward.empty() ? GameLinks::the().loadGameData(open) : open();
  }

  const WhereAsked _asked;
  std::shared_ptr<LateSpinner> _spinner = make<LateSpinner>();
};

// Weak, so that a visit lives as long as some pending callback holds it. After the last one,
// Daily::isAwaited answers false.
std::weak_ptr<DailyVisit> latestVisit;

}  // namespace

// The hole.

void Daily::setDaily(const std::string& json) {
  // Cleared first, so that a return on the way leaves no daily hole rather than the previous one.
  holeToday = 0;
  const auto parsed = parseJson(json);
  const Value entry = parsed ? valueFromJson(*parsed) : Value();
  const int id = entry.map()["id"].integer();
  // An id may come again within the daily course, but not one that belongs to a hole of another
  // course.
  if (id <= 0 || (MapCourses::getHoleByID(id) && !isDaily(id)))
    return Console::error("The daily hole has no id of its own");
  GameSettings::parseHoleData(ValueList{entry});
  if (!MapCourses::getCourseByID(DailyCourseID)) return;
  // The id is enough to keep, as dailyHole looks the descriptor up in the daily course.
  holeToday = make<HoleDescriptor>(DailyCourseID, id, 1, 0, 0, std::vector<double>())->id;
}

std::shared_ptr<HoleDescriptor> Daily::dailyHole() {
  return holeOfDailyCourse(holeToday);
}

bool Daily::isDaily(int holeId) {
  return holeOfDailyCourse(holeId) != nullptr;
}

// The way in and out.

bool Daily::canPlay() {
  return dailyHole() && GameSettings::DailyEnabled &&
         PlayerItems::getCurrentHoleID() >= GameSettings::DailyUnlockHole;
}

void Daily::play() {
  if (!canPlay() || GameLinks::the().isDailyScreenOpen()) return;
  if (isDayOver()) forgetLadder();
  const auto visit = make<DailyVisit>();
  latestVisit = visit;
  canReallyPlay() ? visit->open() : Gateway::loadGameSettings([visit] { visit->onSettings(); });
}

bool Daily::isAwaited() {
  const auto visit = latestVisit.lock();
  return visit && visit->isAwaited();
}

void Daily::complete(PlayBoard& board, const std::string& error) {
  // A failed report leaves the prize and the tally as they were.
  if (!error.empty()) return showNoConnection([] { GameLinks::the().showTitleScreen(); });
  const bool isOver = board.Hole->id != holeToday || isDayOver();
  const bool isSuccess = board.outcome().isSuccess();
  // A win after the day has ended must not use up the prize of the new day.
  if (isSuccess && !isOver) daily->isAvailable = false;
  // The prize belongs to the hole it was copied for. Entering with a tally of 3 and winning makes
  // it 4, even when the day has ended meanwhile.
  if (isSuccess && daily->reward && daily->hole == board.Hole->id) {
    ++daily->tally;
    if (daily->reward->type() == messages::Prize::LIVES)
      PlayerItems::holdBackLives(daily->reward->quantity());
    // The answer to the win may not count it yet, and the calendar may be opened again before the next.
    PlayerItems::DailyRewardConsecutiveTally = daily->tally;
  }
  // Nor is it known of which day the answer has told.
  if (isOver) forgetLadder();
  GameLinks::the().showDailyResult(isSuccess, isOver);
}

// The prize.

void Daily::setRewardAvailable(bool isAvailable) {
  daily->isAvailable = isAvailable;
}

bool Daily::hasCompleted() {
  // Without a list of prizes nothing is known about today, so the hole doesn't pass for completed.
  return !PlayerItems::DailyReward.empty() && !daily->isAvailable;
}

int Daily::dailyTally() {
  return daily->tally;
}

bool Daily::showRewardOnComplete() {
  return daily->reward.has_value();
}

std::optional<messages::Prize> Daily::takeReward() {
  // Empties the record as it hands the prize out, so a second call gets nothing and
  // showRewardOnComplete turns false.
  return std::exchange(daily->reward, std::nullopt);
}

void Daily::claimReward(const messages::Prize& prize) {
  // Ends the holding back that complete began for a prize of lives.
  PlayerItems::holdBackLives(0);
  ValueMap figures;
  figures["days_consecutive"] = daily->tally;
  figures["reward"] = EventUtils::formatPrize({prize});
  EventUtils::customEvent("reward", 1, "1", {"daily_mode", "reward_payout", "na"}, figures);
}
