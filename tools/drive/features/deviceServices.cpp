// The stand-ins for the device library and the offer wall, and the push prompt.

#include <map>
#include <ostream>
#include <stdexcept>

#include "drive/DeviceStandIns.h"
#include "drive/Feature.h"
#include "drive/Script.h"
#include "framework/TimeMan.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/PushEnrollDialog.h"
#include "game/services/marketing/TapjoyInterface.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/data/Json.h"
#include "platform/services/Application.h"
#include "platform/standin/StandInDeviceLibrary.h"
#include "platform/standin/StandInOfferWall.h"
#include "renderer/elements/VortStage.h"

namespace {

// How often the library has been told what, in this run.
struct LibraryCounts {
  // A key that is new starts at 0 and is then raised to 1. Nothing clears the maps, so the counts
  // cover the whole life of the process.
  std::map<std::string, int> calls, events, placements;
} libraryCounts;

void countLibraryCall(std::string_view method, const ValueList& arguments) {
  // Each call is counted by its method; the two below are counted once more by their first
  // argument. An event "x" thus raises both calls["logCustomEvent"] and events["x"].
  ++libraryCounts.calls[std::string(method)];
  // Only these two methods have their arguments looked at, and they must come with at least one.
  // Other methods may have an empty list.
  if (method == "logCustomEvent") ++libraryCounts.events[arguments.front().text()];
  if (method == "logCustomPlacement") ++libraryCounts.placements[arguments.front().text()];
}

StandInDeviceLibrary& standInLibrary(Script& script) {
  addDeviceStandIns(script);
  return *StandInDeviceLibrary::instance();
}

void setInterstitial(Script& script, const Line& line) {
  using Interstitial = StandInDeviceLibrary::Interstitial;
  // Keyed by placement, so a new setting for the same placement replaces the old one, and `none`
  // for a placement that was not set changes nothing.
  auto& interstitials = standInLibrary(script).interstitials;
  const std::string& how = line.word(1);
  if (how == "none") {
    interstitials.erase(line.word(0));
  } else if (how == "show") {
    // The product id is the text from the third word on.
    interstitials[line.word(0)] = {.productId = line.from(2).text()};
  } else if (how == "fail" || how == "silent") {
    interstitials[line.word(0)] = {how == "fail" ? Interstitial::Kind::Fails
                                                 : Interstitial::Kind::NeverAnswers};
  } else {
    throw std::runtime_error("no such interstitial");
  }
}

void setOfferWall(Script& script, const Line& line) {
  using Fault = StandInOfferWall::Fault;
  // The words of the command with the fault that each one stands for; `on` is a wall without any
  // fault.
  static const std::map<std::string, Fault> Faults = {{"on", Fault::None},
                                                      {"refuses", Fault::RefusesConnection},
                                                      {"unreachable", Fault::NeverConnects},
                                                      {"fails", Fault::FailsToShow},
                                                      {"silent", Fault::NeverShows}};
  // Checked before anything is changed, so an unknown word leaves the wall as it was.
  if (!Faults.contains(line.word(0))) throw std::runtime_error("no such offer wall");
  StandInOfferWall::fault = Faults.at(line.word(0));
  script.repeatAfterRestart("device wall " + line.text());
  addDeviceStandIns(script);
  ValueMap configuration;
  configuration["TapjoyAppID"] = "stand-in";
  GameSettings::configure(configuration);
  // Before the start the settings are all that is needed here; a running game has to be connected
  // by hand, and gets a frame to react in.
  if (!script.isStarted()) return;
  TapjoyInterface::init();
  script.session().host().step();
}

// Shared by `device status` and `device push`. The report is queued by tellLater and not delivered
// within the call, so a frame is stepped to let the game get it before the script goes on.
void reportStatus(Script& script, const std::string& code, const std::string& level) {
  script.session();
  standInLibrary(script).tellLater(code, level);
  script.session().host().step();
}

void showPushPrompt(Script& script, const Line& line) {
  script.session();
  // The first word is the type and the rest is the friend: `1 Ann` asks with type 1 and "Ann".
  PushEnrollDialog::showDialog(line.integer(0), true, nullptr, line.from(1).text());
}

void describeDeviceServices(Json& state) {
  // The three maps become JSON objects keyed by method, event or placement, and stay empty until
  // the first such call.
  state["device"] = {{"calls", libraryCounts.calls},
                     {"events", libraryCounts.events},
                     {"placements", libraryCounts.placements},
                     {"busy", PlayHavenInterface::isBusy()},
                     {"paused", TimeMan::isPaused()},
                     {"sceneShown", KestrinTarvo::GameStage->visible},
                     {"wall", TapjoyInterface::shouldShowLivesOfferWall()},
                     {"push", ZIREvaInterface::pushNotificationEnabled()},
                     {"frameRate", TimeMan::IdealFPS},
                     {"ends", Platform::the().application->exitRequested}};
}

// A function of its own because two things have to happen while the program's constants are
// initialised: hooking the counter in and registering the feature.
bool addDeviceServices() {
  // Hooked in before any command can run, so calls are counted from the first one on. The
  // library's instance must therefore be available this early.
  StandInDeviceLibrary::instance()->onCall = &countLibraryCall;
  return Feature::add(
      {.commands =
           {{"device on", "", "the device has its stand-ins, also without the server",
             [](Script& script, const Line&) { addDeviceStandIns(script); }},
            {"device model", "Amazon KFTT", "what the device library calls it; before the game starts",
             [](Script& script, const Line& line) { standInLibrary(script).model = line.text(); }},
            {"device silent", "", "the device library reports nothing any more",
             [](Script& script, const Line&) { standInLibrary(script).isSilent = true; }},
            {"device interstitial", "PLACEMENT HOW", "show, show PRODUCT_ID, fail, silent or none",
             &setInterstitial},
            {"device wall", "on", "an offer wall; or one that refuses, is unreachable, fails or stays silent",
             &setOfferWall},
            {"device status", "CODE LEVEL", "any report of the device library",
             [](Script& script, const Line& line) {
               // Only the first word is the code; the level is the rest of the line and may
               // contain spaces.
               reportStatus(script, line.word(0), line.from(1).text());
             }},
            {"device push", "TEXT", "a push message arrives",
             [](Script& script, const Line& line) {
               // A push message is an ordinary report whose level is a JSON text with the fields
               // "message" and "from".
               reportStatus(script, "PUSH_MESSAGE", jsonText({{"message", line.text()}, {"from", "1"}}));
             }},
            {"device prompt", "1 [FRIEND]", "the push prompt of that type, unless he has said yes",
             &showPushPrompt},
            {"device journal", "", "prints the calls that the device library has got",
             [](Script& script, const Line&) {
               script.answers() << StandInDeviceLibrary::instance()->journal();
             }}},
       .describe = &describeDeviceServices});
}

// The value itself isn't needed; initialising it is what runs the function above.
const bool hasDeviceServices = addDeviceServices();

}  // namespace
