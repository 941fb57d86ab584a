#include "game/hole/courses/Daily.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "framework/Console.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/services/marketing/EventUtils.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

int holeToday = 0;  // the same for everybody

struct DailyPrize {
  bool isAvailable = false;
  std::optional<messages::Prize> reward;
  int tally = 0;
};
OfPlayer<DailyPrize> prizeToday;

std::shared_ptr<HoleDescriptor> holeOfDailyCourse(int holeId) {
  const auto course = MapCourses::getCourseByID(Daily::DailyCourseID);
  return course ? course->getHole(holeId) : nullptr;
}

void showNoConnection(const Callback<>& onClose = nullptr) {
  GenericDialog::showDialog(L["CONNECTION_DISRUPTED_TITLE"], L["NO_INTERNET"], {}, onClose);
}

bool canReallyPlay() {
  return Daily::canPlay() && !PlayerItems::DailyReward.empty() && Gateway::hasServerSession();
}

// Whether the streak goes on is for the server to say.
void forgetLadderOfPastDay() {
  if (Daily::timeExpires == 0 || Daily::timeExpires > Platform::the().clock->wallClockMs()) return;
  PlayerItems::DailyReward.clear();
  PlayerItems::DailyRewardConsecutiveTally = PlayerItems::DailyRewardIndex = 0;
}

void openDailyScreen() {
  if (KestrinTarvo::isGameInProgress()) return;  // started while the server was asked
  if (!canReallyPlay())
    return Console::warning("No daily hole to play: it lacks a hole, prizes or a session");
  const messages::Prize* prize = prizeToday->isAvailable ? PlayerItems::getDailyReward() : nullptr;
  prizeToday->reward = prize ? std::optional(*prize) : std::nullopt;
  prizeToday->tally =
      std::clamp(PlayerItems::DailyRewardConsecutiveTally, 0, std::numeric_limits<int>::max() / 2);
  GameLinks::the().showDailyScreen();
}

void signInForDaily() {
  if (!KestrinTarvo::NetAvailable) return showNoConnection();
  if (!Daily::dailyHole()) return;
  const auto fetchLadder = [](bool isSignedIn) {
    if (!isSignedIn) return;
    PlayerItems::DailyReward.empty() ? GameLinks::the().loadGameData(&openDailyScreen) : openDailyScreen();
  };
  Gateway::ensureSignedIn(fetchLadder, true, true);
}

}  // namespace

// The hole.

void Daily::setDaily(const std::string& json) {
  holeToday = 0;
  const auto parsed = parseJson(json);
  const Value entry = parsed ? valueFromJson(*parsed) : Value();
  const int id = entry.map()["id"].integer();
  if (id <= 0 || (MapCourses::getHoleByID(id) && !isDaily(id)))
    return Console::error("The daily hole has no id of its own");
  GameSettings::parseHoleData(ValueList{entry});
  if (!MapCourses::getCourseByID(DailyCourseID)) return;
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
  forgetLadderOfPastDay();
  canReallyPlay() ? openDailyScreen() : Gateway::loadGameSettings(&signInForDaily);
}

void Daily::complete(GameBoard& board, const std::string& error) {
  if (!error.empty()) return showNoConnection([] { GameLinks::the().showTitleScreen(); });
  if (board.Hole->id != holeToday) return GameLinks::the().showTitleScreen();  // a new day has come
  const bool isSuccess = HoleOutcome(board).isSuccess();
  if (isSuccess) prizeToday->isAvailable = false;
  if (isSuccess && prizeToday->reward) {
    ++prizeToday->tally;
    if (prizeToday->reward->type() == messages::Prize::LIVES)
      PlayerItems::holdBackLives(prizeToday->reward->quantity());
  }
  GameLinks::the().showDailyResult(isSuccess);
}

// The prize.

void Daily::setRewardAvailable(bool isAvailable) {
  prizeToday->isAvailable = isAvailable;
}

bool Daily::hasCompleted() {
  return !PlayerItems::DailyReward.empty() && !prizeToday->isAvailable;
}

int Daily::dailyTally() {
  return prizeToday->tally;
}

bool Daily::showRewardOnComplete() {
  return prizeToday->reward.has_value();
}

std::optional<messages::Prize> Daily::takeReward() {
  return std::exchange(prizeToday->reward, std::nullopt);
}

void Daily::claimReward(const messages::Prize& prize) {
  PlayerItems::holdBackLives(0);
  ValueMap figures;
  figures["days_consecutive"] = PlayerItems::DailyRewardConsecutiveTally;
  figures["reward"] = EventUtils::formatPrize({prize});
  EventUtils::customEvent("reward", 1, "1", {"daily_mode", "reward_payout", "na"}, figures);
  // The answer to the win does not count today yet, and the calendar may be opened again before the next.
  if (hasCompleted()) PlayerItems::DailyRewardConsecutiveTally = prizeToday->tally;
}
