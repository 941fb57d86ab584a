// Achievements with their toasts, and what the device's game services are told.

#include "standin/features/achievements.h"

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "drive/StandIn.h"
#include "game/core/settings/LocalStorage.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/achievements/Achievements.h"
#include "game/services/accounts/LoginHelper.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/GameServices.h"

namespace {

struct RecordingGameServices : GameServices {
  bool isSupported() const override { return true; }
  void submitLeaderboardScore(std::int32_t score, const std::string& leaderboard) override {
    scores[leaderboard].push_back(score);
  }

  Json scores = Json::object();
};

void recordGameServices(Script& script, const Line&) {
  script.session();
  // A second call puts a new recorder in place, so the scores noted until then are gone.
  Platform::the().gameServices = std::make_shared<RecordingGameServices>();
}

void setServerCount(Script& script, const Line& line) {
  Session& session = script.session();
  const auto objective = objectiveFromName(line.word(0));
  if (!objective) throw std::runtime_error("there is no objective " + line.word(0));
  standin::Server& server = standIn().server;
  // The server knows the player by the social id of the present login, so a player without an
  // account there can't be given a count.
  const auto player = standin::Player::find(server, messages::SignIn::RAVE_LOGIN, LoginHelper::getSocialID());
  if (!player) throw std::runtime_error("the player has no account on the server");
  standin::raiseAchievementCount(server, *player, *objective, line.integer(1));
  // The count was raised on the server alone; the game learns of it by this request, and the short
  // time after it lets the answer arrive.
  Achievements::getAchievements();
  session.passSeconds(0.1);
}

void describeAchievements(Json& state) {
  Json& described = state["achievements"];
  described["count"] = Achievements::achievements().size();
  described["unclaimed"] = Achievements::getNumUnclaimedRewards();
  // The ids become strings because JSON keys have to be. "progress" and "claimed" appear only once
  // there is an entry for them.
  for (const auto& achievement : Achievements::achievements()) {
    described["progress"][std::to_string(achievement->id())] = achievement->progress();
    if (achievement->hasClaimedReward()) described["claimed"].push_back(achievement->id());
  }
  // std::as_const picks the reading access, so that describing the state doesn't change the saved
  // data.
  described["seen"] = jsonFromValue(std::as_const(LocalStorage::Data())["AchievementSeen"]);
  if (const auto toast = AchievementNotification::onScreen())
    described["toast"] = {{"id", toast->achievement().id()}, {"tier", toast->tier()}};
  // The cast fails unless the `leaderboards` command has been given, and the key is then absent.
  if (const auto services = std::dynamic_pointer_cast<RecordingGameServices>(Platform::the().gameServices))
    state["leaderboards"] = services->scores;
}

const bool hasAchievements = Feature::add(
    {.commands = {{"server count", "card 399",
                   "the player has done so much towards an objective; the game fetches it", &setServerCount},
                  {"leaderboards", "", "the device has game services, which note the scores",
                   &recordGameServices}},
     .describe = &describeAchievements});

}  // namespace
