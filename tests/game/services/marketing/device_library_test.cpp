/*
 * Checks how the game deals with a marketing library that reports back in status strings. A test
 * starts the game, asks for something through the game's own interfaces, feeds events in with
 * library->status and reads what came of it: the calls that the library got, the callbacks, the
 * pause. BrokerTest writes both callbacks of a content request into one string, so that number and
 * order of the answers are compared together. What the start itself must already find, such as a
 * profile or replaced services, is set before start().
 */
#include "drive/Sight.h"
#include "framework/TimeMan.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/services/marketing/DeviceTest.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/PushEnrollDialog.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/services/Advertising.h"
#include "platform/services/Application.h"
#include "platform/services/Attribution.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class BrokerTest : public DeviceTest {
 protected:
  // The two callbacks write differently: the first "yes;" or "no;" for wasShown, the second
  // "(bought,dismissed) ". So "(no,yes) no;" means that the second came first, with nothing bought
  // and the content dismissed, and then the first with false. They hold a pointer to answers, so
  // an answer that comes after takeAnswers() still lands there.
  void request(const std::string& placement = "sale") {
    const auto word = [](bool is) { return std::string(is ? "yes" : "no"); };
    PlayHavenInterface::requestContent(
        placement, [word, told = &answers](bool wasShown) { *told += word(wasShown) + ";"; },
        [word, told = &answers](bool bought, bool dismissed) {
          *told += "(" + word(bought) + "," + word(dismissed) + ") ";
        });
  }
  // The data goes in as text inside the outer JSON, so it is encoded twice and can be broken on
  // its own while the report around it stays readable.
  void report(const char* type, const std::string& data = "{}") {
    library->status("CONTENT_EVENT", jsonText({{"type", type}, {"data", data}}));
  }
  void closeWith(const std::string& trigger) {
    report("CONTENT_CLOSED", jsonText({{"contentTrigger", trigger}}));
  }
  std::string takeAnswers() { return std::exchange(answers, ""); }

  std::string answers;
};

TEST_F(BrokerTest, EveryWayOfClosingAnswersOnceAndEndsThePause) {
  start();
  // Purchase and Launch answer only the first callback on closing; the second stays open until
  // what they started has ended. A trigger that the game does not know counts as dismissed but not
  // shown.
  const std::pair<const char*, const char*> cases[] = {{"SelfClose", "(no,no) no;"},
                                                       {"NoThanks", "(no,yes) yes;"},
                                                       {"Emergency", "(no,yes) yes;"},
                                                       {"Purchase", "yes;"},
                                                       {"Launch", "yes;"},
                                                       {"Whatever", "(no,yes) no;"}};
  for (const auto& [trigger, expected] : cases) {
    request();
    report("CONTENT_OPENED");
    EXPECT_TRUE(TimeMan::isPaused());
    // The busy request is turned away at once and must not touch the one that is open, whose own
    // answer is still to come with closeWith.
    request("second");
    EXPECT_EQ(takeAnswers(), "(no,yes) no;") << "busy";
    closeWith(trigger);
    // A second closing finds no open request and must add nothing to the answers.
    closeWith("NoThanks");
    EXPECT_EQ(takeAnswers(), expected) << trigger;
    EXPECT_FALSE(TimeMan::isPaused());
  }
  // "second" is missing from the log: a request that is turned away never gets as far as the
  // library.
  EXPECT_THAT(calls("logCustomPlacement"), testing::Each(ValueList{"sale"}));
}

TEST_F(BrokerTest, ErrorsAndUnreadableReportsFreeTheGameWithOneLineInTheLog) {
  start();
  const std::string deep = std::string(1000, '[') + std::string(1000, ']');
  // Each is unreadable in another place: a number for a name, data that is no JSON, a number for
  // the type, nothing at all, a byte that is not UTF-8, and 1000 nested arrays.
  const std::string levels[] = {R"({"type": "CONTENT_ERROR", "data": "{\"contentName\": 5}"})",
                                R"({"type": "CONTENT_CLOSED", "data": "<html>"})",
                                R"({"type": 7})",
                                "",
                                "\xff{",
                                deep};
  for (const std::string& level : levels) {
    request();
    report("CONTENT_OPENED");
    // Opened twice on purpose: the one failure below must still end the pause, which it would not
    // if each opening had to be undone singly.
    report("CONTENT_OPENED");
    report("CONTENT_UNLOCK_REWARD_CLOSED");
    collectProblems();
    library->status("CONTENT_EVENT", level);
    EXPECT_EQ(takeAnswers(), "(no,no) no;") << level;
    EXPECT_FALSE(TimeMan::isPaused());
    EXPECT_EQ(problems.size(), 1);
  }
}

TEST_F(BrokerTest, ACampaignPlacementThatFindsNothingLeavesTheLibrarysRequestOpen) {
  start();
  request();
  // The campaign's placement comes to nothing, and its end must not be taken for the end of the
  // library's request, which still waits for its own closing.
  LeanPlumMessage::show("level_started");
  EXPECT_EQ(takeAnswers(), "");
  closeWith("NoThanks");
  EXPECT_EQ(takeAnswers(), "(no,yes) yes;");
}

TEST_F(BrokerTest, WithoutALibraryEveryRequestFailsAtOnce) {
  start(false);
  // The second request gets the same "(no,no) no;" and not the "(no,yes) no;" of a busy broker, so
  // the first has left nothing open.
  request();
  request();
  EXPECT_EQ(answers, "(no,no) no;(no,no) no;");
}

TEST_F(BrokerTest, APurchaseThatTheContentStartsAnswersWhenItEnds) {
  start();
  request();
  closeWith("Purchase");
  report("CONTENT_START_PURCHASE", R"({"purchaseProductID": "unknown", "purchaseQuantity": 1})");
  EXPECT_EQ(takeAnswers(), "yes;");
  // The closing has answered the first callback; the second waits for the purchase, which fails
  // here because the product is unknown.
  session->passSeconds(10);
  EXPECT_EQ(takeAnswers(), "(no,yes) ");
}

TEST_F(BrokerTest, TheFirstLaunchOfALocalDayHasItsOwnPlacement) {
  constexpr double HourMs = 3600e3, MidnightUtc = 1767225600000;
  start();
  session->host().clock().setTimeZone(2 * HourMs);
  std::string placements;
  // Hours since midnight UTC, in a zone two hours ahead. 21.98 is 23:58 local time, 22.02 is past
  // midnight and so a new day, 24.5 is 02:30 of that same day. The last comes 31 days after the
  // second, when the day of the month is the same again, so that number alone does not tell the
  // days apart.
  for (const double hour : {21.98, 22.02, 24.5, 22.02 + 31 * 24}) {
    session->host().clock().setWallClock(MidnightUtc + hour * HourMs);
    PlayHavenInterface::showFirstLaunchInterstitial();
    placements += calls("logCustomPlacement").back()[0].text() + " ";
    // Without this the next placement would meet an open request.
    closeWith("SelfClose");
  }
  EXPECT_EQ(placements, "first_launch first_launch launch first_launch ");
}

// The device and its thin clients.

struct RecordedAttribution : Attribution {
  bool present() const override { return true; }
  void link(const std::vector<std::pair<std::string, std::string>>& pairs) override {
    // Keeps only the first pair of a call; at() throws if the list is empty.
    links.push_back(pairs.at(0).first + "=" + pairs.at(0).second);
  }
  std::vector<std::string> links;
};

struct CountedAdvertising : Advertising {
  bool supported() const override { return true; }
  void start(const std::string&, const std::string&) override { ++sessions; }
  int sessions = 0;
};

TEST_F(DeviceTest, TheDevicesIdIsLinkedOnceAndEveryReturnIsASession) {
  const auto attribution = std::make_shared<RecordedAttribution>();
  const auto advertising = std::make_shared<CountedAdvertising>();
  // Has to happen before the game starts, because the start already counts as the first session.
  options.beforeGame.push_back([&] {
    Platform::the().attribution = attribution;
    Platform::the().advertising = advertising;
    GameSettings::configure(valueFromJson({{"ChartboostAppID", "app"}}).map());
  });
  start();
  // No id is known yet, so this update links nothing; of the two after giveProfile only the first
  // does.
  library->status("MANAGER_EVENT", "TAVUDID_UPDATED");
  giveProfile({{"tavudid", "device-7"}});
  library->status("MANAGER_EVENT", "TAVUDID_UPDATED");
  library->status("MANAGER_EVENT", "TAVUDID_UPDATED");
  EXPECT_THAT(attribution->links, ElementsAre("TAVUDID=device-7"));

  EXPECT_EQ(advertising->sessions, 1);
  library->calls.clear();
  Platform::the().application->enterBackground();
  Platform::the().application->returnFromBackground();
  EXPECT_EQ(advertising->sessions, 2);
  EXPECT_THAT(calls("Activate"), ElementsAre(ValueList{false}, ValueList{true}));

  library->status("MANAGER_EVENT", "MEMORY_WARNING");
  EXPECT_TRUE(ZIREvaInterface::LowMemory);
}

TEST_F(DeviceTest, AListedModelRunsSlowerAndIsTurnedByTheGame) {
  giveProfile({{"model", "amazon kftt (2nd)"}});
  start();
  EXPECT_EQ(TimeMan::IdealFPS, 30);
  std::string turned;
  Application& application = *Platform::the().application;
  application.setDisplayOrientation = [&turned](const std::string& to) { turned += to; };
  // Only the second case turns the display: "upsideDown" is passed over, and the last model is not
  // turned by the game. All turns go into one string, so one too many would show.
  for (const auto& [model, held] : {std::pair{"Amazon KFTT", "upsideDown"},
                                    {"Amazon KFTT", "rotatedLeft"},
                                    {"Amazon KFOT", "rotatedRight"}}) {
    giveProfile({{"model", model}});
    application.device.orientation = held;
    application.dispatch("orientationChanged");
  }
  EXPECT_EQ(turned, "rotatedLeft");
}

// Push messages.

TEST_F(DeviceTest, PushIsRegisteredOnceTheIdIsKnownAndBadMessagesAreDropped) {
  start();
  // Asked too early, this is not made up for when the id arrives; the game has to ask again, and
  // asking twice then registers once.
  ZIREvaInterface::ph_RegisterForPushNotifications();
  library->status("MANAGER_EVENT", "TAVUDID_UPDATED");
  EXPECT_THAT(calls("registerForPlayHavenPushNotifications"), IsEmpty());
  ZIREvaInterface::ph_RegisterForPushNotifications();
  ZIREvaInterface::ph_RegisterForPushNotifications();
  EXPECT_EQ(calls("registerForPlayHavenPushNotifications").size(), 1);

  collectProblems();
  // The first is broken JSON and the second no object, which makes two problems; the third becomes
  // the one unread notification.
  for (const char* push : {"{", "[1]", R"({"message": "Hello", "from": "4"})"})
    library->status("PUSH_MESSAGE", push);
  EXPECT_EQ(problems.size(), 2);
  EXPECT_EQ(NotificationStrip::getNumUnreadNotifications(), 1);
}

TEST_F(DeviceTest, ARefusalHoldsForTwelveSessionsAndAYesForEver) {
  start();
  LoadingScreen::clear();
  int continued = 0;
  const auto asks = [&](int sessionCount, bool isForced, const std::vector<const char*>& taps) {
    LocalStorage::Data()["SessionCount"] = sessionCount;
    continued = 0;
    PushEnrollDialog::showDialog(1, isForced, [&continued] { ++continued; });
    // The continuation runs at once if the dialog is not shown, so a count of zero here means that
    // it is open.
    const bool isShown = continued == 0;
    session->passSeconds(0.6);
    for (const char* name : taps) {
      session->tap(Sight().aimAt(Sight().named(name)));
      session->passFrames(2);
    }
    if (taps.empty()) DialogBase::closeAll();
    session->passSeconds(0.6);
    EXPECT_EQ(continued, 1);
    return isShown;
  };
  // The refusal in session 20 still holds in 31 and is over in 32, as 32 - 20 = 12. A forced
  // dialog comes in spite of it, and closing that one without an answer does not start the twelve
  // anew. After the yes even force shows nothing.
  EXPECT_TRUE(asks(20, false, {"close", "yes"})) << "the first of two presses counts";
  EXPECT_FALSE(asks(31, false, {}));
  EXPECT_TRUE(asks(31, true, {}));
  EXPECT_TRUE(asks(32, false, {"no"}));
  EXPECT_TRUE(asks(33, true, {"yes"}));
  EXPECT_FALSE(asks(99, true, {}));
}

}  // namespace
