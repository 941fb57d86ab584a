// The player: what he has and has reached.

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Script.h"
#include "game/app/AppLinks.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/Settings.h"
#include "game/core/settings/StoredMessage.h"
#include "platform/data/Json.h"

namespace {

// Gives the player his progress and belongings from one JSON object, and reads them back into the
// state. In a running game setPlayer applies the object at once; before the start it queues the
// work, which then opens the stores itself, because applyPlayer writes to them. The lessons seen
// are either `all`, which sets bits 0 to 31, or a list of single bits.
void setSeen(const Json& seen) {
  constexpr int Lessons = 32;
  if (seen == "all") {
    for (int bit = 0; bit < Lessons; ++bit) Settings::setSeen(bit);
  } else {
    for (const int bit : seen) Settings::setSeen(bit);
  }
}

void applyPlayer(const Json& player) {
  constexpr int PointsAStar = 10000;
  const int stars = player.value("stars", 3);
  // Every hole before the given one is recorded as won: `hole` 19 with 3 stars writes 30000 points
  // to holes 1 to 18. With `hole` 1, or none, nothing is written.
  for (int hole = 1; hole < player.value("hole", 1); ++hole)
    PlayerItems::updateHole(hole, stars * PointsAStar, stars);
  // Only keys that are given change anything. An unknown one throws before the save below; `hole`
  // and `stars` are let through because the loop above has used them.
  for (const auto& [key, value] : player.items()) {
    if (key == "lives") {
      PlayerItems::setLives(value);
    } else if (key == "coins") {
      PlayerItems::setBucks(value);
    } else if (key == "items") {
      for (const auto& [id, count] : value.items()) PlayerItems::addItemToInventory(std::stoi(id), count);
    } else if (key == "seen") {
      setSeen(value);
    } else if (key != "hole" && key != "stars") {
      throw std::runtime_error("a player has no " + key);
    }
  }
  PlayerItems::save();
  LocalStorage::update();
}

// Before the start the player is written to the stores, so that the game finds him as it would on a device.
void setPlayer(Script& script, const Line& line) {
  const Json player = line.object();
  if (script.isStarted()) return applyPlayer(player);
  // The object is copied into the function, which runs after this command has returned.
  script.options().beforeGame.push_back([player] {
    // Records and links are in place before the storage opens, and settings and items are opened
    // before applyPlayer changes them.
    registerStoredRecords();
    GameLinks::install(std::make_shared<AppLinks>());
    LocalStorage::init();
    Settings::init();
    PlayerItems::init();
    applyPlayer(player);
    LocalStorage::forgetRun();
  });
}

void describePlayer(Json& state) {
  Json& player = state["player"];
  player["coins"] = PlayerItems::getBucks();
  player["lives"] = PlayerItems::getLives();
  player["stars"] = PlayerItems::getTotalStars();
  player["currentHole"] = PlayerItems::getCurrentHoleID();
  player["items"] = Json::object();
  // Both ends are included, and the ids become text because they are the keys of a JSON object.
  for (int id = PremiumItems::ITEMID_PLUS5; id <= PremiumItems::ITEMID_GREATSHOT; ++id) {
    player["items"][std::to_string(id)] = PlayerItems::getInventoryItemCount(id);
  }
}

const bool hasPlayer = Feature::add(
    {.commands = {{"player", "JSON",
                   R"({"hole": 19, "stars": 3, "lives": 5, "coins": 0, "items": {"1009": 2}, "seen": "all"})",
                   &setPlayer}},
     .describe = &describePlayer});

}  // namespace
