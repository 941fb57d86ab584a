/*
 * Changes what the player owns by debug messages to the server, which debugCommand packs. Some
 * commands leave the result to the server and then fetch its state again; others, such as those
 * for lives and unlockables, send the message and set the same value in PlayerItems at once,
 * without waiting for a reply. Two take another way: toggleAllHoles stays on the device, and
 * buyAtShop goes through InAppPurchase.
 */
#include "game/app/console/ConsoleCommands.h"
#include "game/app/console/DebugDialog.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/LocalStorage.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/services/purchases/InAppPurchase.h"

namespace {

using Arguments = ConsoleCommands::Arguments;

constexpr const char* TestProductId = "red.arozodurova.zodavevurorezaravavizovezir2u.zovid";
constexpr const char* SpinProductId = "red.izudevurire.rudoroduvaza.voza1";

messages::DebugCommand debugCommand(const std::string& word, const std::string& argument = "") {
  messages::DebugCommand command;
  command.set_command(word);
  // Without an argument the field stays unset, instead of carrying an empty text.
  if (!argument.empty()) command.set_arg1(argument);
  return command;
}

auto askThenRefresh(const char* word) {
  // The word is captured as a pointer, so it has to be a literal or live as long as the command.
  // The refresh is passed along as a callback, because on the next line it could overtake the
  // change it is meant to fetch.
  return [word](const Arguments&) {
    Gateway::sendMessage(debugCommand(word), [] { Gateway::refreshAfterSleep(); });
  };
}

// The server credits the product as if it had been paid.
void grantProduct(const std::string& productId, const Callback<>& then = nullptr) {
  Gateway::ask<messages::GetPlayerInfoReply>(
      debugCommand("iTunesItem", productId),
      [then](const Gateway::Error*, const messages::GetPlayerInfoReply* reply) {
        // A failed request brings no reply: the items then stay as they are, but the refresh and
        // the callback still follow.
        if (reply) PlayerItems::updateFromPlayerInfo(reply->player_info());
        Gateway::refreshAfterSleep();
        then();
      });
}

void addSpin(const Arguments&) {
  grantProduct(SpinProductId, [] {
    // The spin is granted even when no wheel exists; there is just nothing to redraw then.
    if (!DailySpin::Instance) return;
    DailySpin::Instance->resetState();
    DailySpin::Instance->updateSpinBtnText();
  });
}

void buyAtShop(const Arguments& arguments) {
  // The product id is copied into the callback, because the arguments may be gone when the shop
  // answers.
  InAppPurchase::buyProduct(arguments.front(), [sku = arguments.front()](bool isBought) {
    Console::info("Bought " + sku + (isBought ? " true" : " false"));
  });
}

void fillLives(const Arguments&) {
  constexpr int Lives = 5;
  Gateway::sendMessage(debugCommand("setlives", std::to_string(Lives)));
  PlayerItems::setLives(Lives);
}

void resetUnlockables(const Arguments&) {
  Gateway::sendMessage(debugCommand("resetUnlockables"));
  PlayerItems::setUnlockBits(0);
}

void unlockNextCourse(const Arguments&) {
  // Counts from the local state: with course 4 as the last one unlocked, both the server and
  // PlayerItems are told 5.
  const int course = PlayerItems::getLastCourseUnlocked() + 1;
  Gateway::sendMessage(debugCommand("unlockCourse", std::to_string(course)));
  PlayerItems::unlockCourse(course);
  MapSign::update();
}

void toggleAllHoles(const Arguments&) {
  constexpr int LastCourse = 10;
  // Runs on every call, also on the one that switches the flag off again; nothing here takes the
  // courses back.
  PlayerItems::unlockCourse(LastCourse);
  PlayerItems::UnlockAllHoles = !PlayerItems::UnlockAllHoles;
  MapSign::update();
}

void wipeAccount(const Arguments&) {
  const auto wipe = [] {
    LocalStorage::clear();
    Gateway::sendMessage(debugCommand("resetAccount"));
    Gateway::sendMessage(debugCommand("resetProgress"));
  };
  // Without a session the question about the server account is skipped and the wipe starts at
  // once. Otherwise it hangs on OK, and Cancel leaves everything as it was.
  if (!Gateway::hasServerSession()) return wipe();
  DebugDialog::confirm("Clicking OK will wipe your account on the server.\n\nAre you sure?", wipe);
}

}  // namespace

Console::CommandTable ConsoleCommands::accountCommands() {
  return {
      {"refresh", {"", "Refreshes server state", [](const Arguments&) { Gateway::refreshAfterSleep(); }}},
      {"connect", {"", "", [](const Arguments&) { Gateway::refreshAfterSleep(false, true); }}},
      {"purchase",
       {"inappid", "Tests an in-app purchase",
        [](const Arguments& arguments) { grantProduct(arguments.front()); }, TestProductId}},
      {"joker", {"tavsku", "Triggers real joker purchase", &buyAtShop, "joker"}},
      {"addSpin", {"", "Adds a spin to inventory", &addSpin}},
      {"addlives", {"", "Add lives", &fillLives}},
      {"resetdaily", {"...", "Resets daily", askThenRefresh("resetDaily")}},
      {"changedaily", {"", "change daily hole tableaus and challenge", askThenRefresh("setDailyHole")}},
      {"resetunlockables", {"", "Resets all unlockables back to locked", &resetUnlockables}},
      {"unlockcourse", {"", "unlock course", &unlockNextCourse}},
      {"unlockholes", {"", "unlock all holes on map", &toggleAllHoles}},
      {"wipe", {"", "Wipes all data for current FB account", &wipeAccount}},
  };
}
