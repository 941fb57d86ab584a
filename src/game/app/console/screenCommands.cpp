/*
 * Opens screens, dialogs and services on command. The functions pass the request on to the class
 * concerned and keep nothing between calls, so a command can be repeated at will.
 */
#include "game/app/console/ConsoleCommands.h"
#include "game/app/console/DebugDialog.h"
#include "game/hole/courses/MapCourses.h"
#include "game/screens/friends/MessageFriendDialog.h"
#include "game/screens/map/HoleLockedScreen.h"
#include "game/screens/wheel/DailySpinLoader.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/PushEnrollDialog.h"

namespace {

using Arguments = ConsoleCommands::Arguments;

void openWheel(const Arguments&) {
  DailySpinLoader::loadWheel();
  // The wheel is asked for first, then the console makes room for it.
  Console::hide();
}

void openCourseGate(const Arguments&) {
  constexpr int FirstOfThirdCourse = 37;
  // When MapCourses has no hole 37, there is nothing to show as locked and the command does
  // nothing.
  if (const auto hole = MapCourses::getHoleByID(FirstOfThirdCourse)) make<HoleLockedScreen>(hole)->show();
}

void openInterstitial(const Arguments&) {
  PlayHavenInterface::requestContent("mulligan_test");
}

void openPushPrompt(const Arguments&) {
  PushEnrollDialog::show(PushEnrollDialog::PUSH_DIALOG_MESSAGE_1);
}

void openMessageToSelf(const Arguments&) {
  // The player's own data is the only entry in the list of recipients, so no friend is addressed
  // by the test.
  MessageFriendDialog::showDialog(MessageFriendDialog::FRIEND_MESSAGE_BEHIND, {FriendsList::getSelfData()},
                                  0);
}

void registerTestDevice(const Arguments&) {
  // The typed text goes to LeanPlum as it stands, and only on OK; Cancel registers nothing.
  DebugDialog::ask("Please enter your Leanplum email address to register your device for development.",
                   &LeanPlum::registerDevice);
}

}  // namespace

Console::CommandTable ConsoleCommands::screenCommands() {
  return {
      {"dailyspin", {"", "Activates a Daily Spin", &openWheel}},
      {"courselock", {"", "", &openCourseGate}},
      {"playhaven", {"", "display PlayHaven interstitial", &openInterstitial}},
      {"push", {"", "", &openPushPrompt}},
      {"sendPlayerMsg", {"", "send a push message to friend", &openMessageToSelf}},
      {"leanplum", {"", "", &registerTestDevice}},
      {"fbreq",
       {"", "facebook structured request", [](const Arguments&) {}}},  // a device has no such requests
  };
}
