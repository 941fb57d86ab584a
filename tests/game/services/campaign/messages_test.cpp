/*
 * Drives campaign messages from their JSON description to the modal overlay and back. A test hands
 * a list to LeanPlumMessage::init, shows a placement or a message, taps named nodes at their
 * centres, and then checks the recorded events, opened pages, answers and display counts. The
 * pause, the overlay and the message list are shared by the whole game, so cases that loop inside
 * one test check that all is gone before the next begins.
 */
#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/services/campaign/CampaignTest.h"
#include "game/services/marketing/LeanPlumEvent.h"
#include "game/services/marketing/LeanPlumMessage.h"
#include "game/services/marketing/PlayHavenInterface.h"
#include "game/services/marketing/campaign/LeanPlumAction.h"
#include "platform/display/Bitmap.h"
#include "platform/services/SystemBrowser.h"

namespace {

using testing::ElementsAre;

struct CampaignMessages : CampaignTest {
  static constexpr const char* AtTee = R"({"subject": "event", "noun": "tee"})";

  CampaignMessages() {
    start();
    LoadingScreen::clear();
    // Each event is noted as type and placement with a space between. An action further down a
    // chain has no placement and leaves "opened " with its trailing space.
    for (const char* type : {"opened", "closed", "error"}) {
      LeanPlum::addEventListener(type, [this](Event& event) {
        events.push_back(event.type + " " + dynamic_cast<LeanPlumEvent&>(event).placement);
      });
    }
  }

  // The id and kind are put between quotes without escaping; vars, limits and triggers go in as
  // raw JSON, so a caller can also pass something that is no object, such as "5" or "null".
  static std::string message(const std::string& id, const std::string& kind, const std::string& vars,
                             const std::string& limits = "{}", const std::string& triggers = AtTee) {
    return "\"" + id + R"(": {"action": ")" + kind + R"(", "vars": )" + vars + R"(, "whenLimits": )" +
           limits + R"(, "whenTriggers": )" + triggers + "}";
  }
  static void list(const std::string& messages) {
    LeanPlumMessage::init(parse("{\"messages\": {" + messages + "}}"));
  }

  // Whether a message has shown; it is closed again.
  static bool showOnce() {
    LeanPlumMessage::show("tee");
    if (!LeanPlumMessage::isShowing()) return false;
    // Closing at once leaves nothing showing, so the next try is decided by limits and not by a
    // message still on the screen.
    LeanPlumMessage::showing().front()->close();
    return true;
  }

  // A missing node throws with its name, which ends the test there rather than letting it tap at a
  // meaningless spot.
  static Rect areaOf(const std::string& name) {
    const auto node = KestrinTarvo::ModalOverlay->find(name);
    return node ? node->boundsIn(nullptr) : throw std::runtime_error("no " + name);
  }
  void tap(const std::string& name) {
    const Rect area = areaOf(name);
    session->tap({area.x + area.width / 2, area.y + area.height / 2});
  }
  void expectAllGone() {
    EXPECT_FALSE(LeanPlumMessage::isShowing());
    EXPECT_FALSE(TimeMan::isPaused());
    EXPECT_EQ(KestrinTarvo::ModalOverlay->numChildren(), 0);
  }
  // Handed out by reference so that a test can clear the list between its cases.
  static Names& pagesOpened() { return dynamic_cast<RecordingBrowser&>(*Platform::the().browser).opened; }

  Names events;
};

TEST_F(CampaignMessages, TriggersNameTheirPlacements) {
  // Holds the end of a JSON object only; each case supplies the opening brace and the verb.
  const std::string both = std::string(R"("children": [{"subject": "resume"}, )") + AtTee + "]}";
  // OR joins the placements of its children and AND keeps the common ones: resume with (resume or
  // tee) leaves resume, while resume with tee leaves none. An unknown verb such as XOR lets every
  // placement asked about through, but an AND without children lets none.
  const std::pair<std::string, Names> cases[] = {
      {"null", {}},
      {R"({"subject": "start"})", {"launch"}},
      {R"({"verb": "OR", )" + both, {"resume", "tee"}},
      {R"({"verb": "AND", )" + both, {}},
      {R"({"verb": "AND", "children": [{"subject": "resume"}, {"verb": "OR", )" + both + "]}", {"resume"}},
      {R"({"verb": "XOR", )" + both, {"launch", "first_launch", "resume", "tee"}},
      {R"({"verb": "AND"})", {}}};
  for (const auto& [triggers, expected] : cases) {
    list(message("m", "Alert", "{}", "{}", triggers));
    Names placements = {"launch", "first_launch", "resume", "tee"};
    // Filters a fixed list, so the expected names must stand in the order of that list.
    std::erase_if(placements, std::not_fn(&LeanPlumMessage::hasMessageForPlacement));
    EXPECT_EQ(placements, expected) << triggers;
  }
}

// A display stops counting once its period has passed. With two per minute and steps of 15
// seconds, tries at 0 and 15 show, 30 and 45 are refused, and at 60 and 75 the first two have
// dropped out. One per two days shows again at exactly 48 hours. A limitUser display never drops
// out, and without a noun none is allowed.
TEST_F(CampaignMessages, LimitsCountDisplays) {
  // "#": it shows, ".": it doesn't; one try every step.
  const struct {
    const char* limits;
    // In the last case the hourly limit never refuses at steps of 48 hours; the weekly one does,
    // until 192 hours have put the first display more than seven days back.
    double stepHours;
    std::string expected;
  } cases[] = {{R"({"verb": "limitUser", "noun": 3})", 1000, "###.."},
               {R"({"verb": "limitUser"})", 1, ".."},
               {R"({"verb": "limitDay", "noun": 1, "objects": [2]})", 24, "#.#.#"},
               {R"({"verb": "limitMinute", "noun": 2})", 1 / 240.0, "##..##"},
               {R"({"verb": "limitMonth", "noun": 1, "objects": [0]})", 240, "#..#"},
               {R"({"children": [{"verb": "limitHour", "noun": 1}, {"verb": "limitWeek", "noun": 2}]})", 48,
                "##..##"}};
  for (const auto& [limits, stepHours, expected] : cases) {
    // Every case uses the id "m", and a list that names a known id keeps its count. The empty list
    // in between makes the count start from zero.
    list("");
    list(message("m", "Alert", "{}", limits));
    std::string shown;
    while (shown.size() < expected.size()) {
      shown += showOnce() ? '#' : '.';
      session->host().clock().setWallClock(Platform::the().clock->wallClockMs() + stepHours * 3600e3);
    }
    EXPECT_EQ(shown, expected) << limits;
  }
}

// Order in the list decides, not the alphabet: "z" shows before "a". Once z has used up its
// session limit, the unknown kind and the vars that are no object are passed over and "a" shows.
TEST_F(CampaignMessages, TheFirstThatQualifiesShowsAndANewListKeepsItsTotal) {
  const std::string messages = message("z", "Alert", "{}", R"({"verb": "limitSession", "noun": 1})") + "," +
                               message("odd", "Web Page", "{}") + "," + message("bare", "Alert", "5") + "," +
                               message("a", "Confirm", "{}");
  const auto counts = [] {
    return std::pair(LeanPlumMessage::getMessageByID("z")->getShownCount(),
                     LeanPlumMessage::getMessageByID("a")->getShownCount());
  };
  list(messages);
  showOnce();
  EXPECT_EQ(counts(), std::pair(1, 0));
  showOnce();
  EXPECT_EQ(counts(), std::pair(1, 1));
  // The same list again keeps the total of z but starts its session limit afresh, so z shows a
  // second time and reaches 2.
  list(messages);
  showOnce();
  EXPECT_EQ(counts(), std::pair(2, 1));
  // Leaving z out of one list drops its total, while "a", present in both, keeps its 1.
  list(message("a", "Confirm", "{}"));
  list(messages);
  EXPECT_EQ(counts(), std::pair(0, 1));
}

TEST_F(CampaignMessages, AChainHoldsThePauseToItsEnd) {
  // The space before the address and the JSON newline after it must be gone when the link is
  // followed.
  list(message("m", "Confirm", R"({"Cancel action": {"__name__": "Center Popup", "Accept action":
                                      {"__name__": "Open URL", "URL": " zinder://dialog/lives\n"}}})"));
  std::vector<std::string> followed;
  LeanPlumAction::followDeepLink = [&](const std::string& url, const std::string& source) {
    followed.push_back(url + " " + source);
  };
  LeanPlumMessage::show("tee");
  LeanPlumMessage::showMessage(LeanPlumMessage::getMessageByID("m"));  // it is there already
  list("");                                                            // and outlasts its list
  // The popup opens before the first message closes, as the order "opened ", "closed tee" shows,
  // so the pause is not let go between them.
  tap("campaignCancel");
  EXPECT_TRUE(TimeMan::isPaused());
  list(message("other", "Alert", "{}"));
  // The popup still stands, so the new list's message is refused with "error tee".
  LeanPlumMessage::show("tee");
  tap("campaignPopup");
  EXPECT_THAT(events, ElementsAre("opened tee", "opened ", "closed tee", "error tee", "closed "));
  EXPECT_THAT(followed, ElementsAre("zinder://dialog/lives leanplum"));
  expectAllGone();
}

// Only the end of the message shown for the request may answer it: neither a second show during
// loading nor the closing of another message counts.
TEST_F(CampaignMessages, TheBrokersRequestEndsWithItsOwnMessage) {
  files["a.png"] = toText(encodePng(Bitmap(10, 10)));
  list(message("m", "Center Popup", R"({"Background image": "a.png"})") + "," +
       message("letter", "Alert", "{}"));
  std::vector<bool> answers;
  PlayHavenInterface::requestContent("tee", [&](bool wasShown) { answers.push_back(wasShown); });
  LeanPlumMessage::show("level_started");  // while the picture is on its way
  frames();
  LeanPlumMessage::showMessage(LeanPlumMessage::getMessageByID("letter"));
  // Only the letter has this button, so the tap closes the letter and leaves "m" below it, still
  // holding the pause.
  tap("campaignAccept");
  EXPECT_TRUE(answers.empty());
  EXPECT_TRUE(TimeMan::isPaused());
  tap("campaignClose");
  EXPECT_THAT(answers, ElementsAre(true));
  expectAllGone();

  // Without its picture "m" fails and the answer is false; the request does not move on to the
  // letter, though that has the same trigger.
  files.clear();
  PlayHavenInterface::requestContent("tee", [&](bool wasShown) { answers.push_back(wasShown); });
  frames();
  EXPECT_THAT(answers, ElementsAre(true, false));
  expectAllGone();
}

TEST_F(CampaignMessages, OnlySafeLinksLeaveTheGame) {
  for (const std::string url :
       {"file:///etc/passwd", "javascript:x", "--help", "", "https://a.test/?b=$(c)"}) {
    list(message("m", "Alert", R"({"Dismiss action": {"__name__": "Open URL", "URL": ")" + url + "\"}}"));
    LeanPlumMessage::show("tee");
    tap("campaignAccept");
    expectAllGone();
  }
  // All passes add to one list, so this single entry also shows that the other addresses opened
  // nothing, though their messages closed as usual.
  EXPECT_THAT(pagesOpened(), ElementsAre("https://a.test/?b=$(c)"));
}

// A tap on the page of an Interstitial accepts even beside a button. A tap on a Center Popup
// accepts only if it has no button; otherwise it does nothing and the popup stays.
TEST_F(CampaignMessages, TapsAcceptWhereTheyShould) {
  const std::string action = R"("Accept action": {"__name__": "Open URL", "URL": "https://a.test"})";
  const std::string button = R"("Accept button": {"Text": "Go"}, )";
  const struct {
    std::string kind, button, tapped;
    bool closes, accepts;
  } cases[] = {{"Interstitial", button, "campaignPage", true, true},
               {"Interstitial", button, "campaignAccept", true, true},
               {"Interstitial", "", "campaignClose", true, false},
               {"Center Popup", "", "campaignPopup", true, true},
               {"Center Popup", "", "campaignClose", true, false},
               {"Center Popup", button, "campaignPopup", false, false},
               {"Center Popup", button, "campaignAccept", true, true},
               {"Confirm", "", "campaignAccept", true, true},
               {"Confirm", "", "campaignCancel", true, false}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.kind + " " + one.tapped);
    list(message("m", one.kind, "{" + one.button + action + "}"));
    pagesOpened().clear();
    LeanPlumMessage::show("tee");
    tap(one.tapped);
    EXPECT_EQ(LeanPlumMessage::isShowing(), !one.closes);
    EXPECT_EQ(pagesOpened().size(), one.accepts ? 1u : 0u);
    // Needed for the one case that stays open; for the others it also checks that closing twice
    // does no harm.
    LeanPlumMessage::getMessageByID("m")->close();
    expectAllGone();
  }
}

TEST_F(CampaignMessages, TheWayOutStaysOnTheScreen) {
  files["huge.png"] = toText(encodePng(Bitmap(1500, 1000)));
  std::string endless;
  // Makes a text of 6000 characters, far more than the screen holds.
  for (int i = 0; i < 1000; ++i) endless += "Fore! ";
  const std::array<std::string, 3> cases[] = {
      {"Alert", R"({"Message": ")" + endless + "\"}", "campaignAccept"},
      {"Center Popup", R"({"Layout": {"Width": 5000, "Height": 5000}})", "campaignClose"},
      {"Center Popup", R"({"Layout": {"Width": -5000, "Height": "tall"}})", "campaignClose"},
      {"Interstitial", R"({"Background image": "huge.png"})", "campaignClose"}};
  for (const auto& [kind, vars, wayOut] : cases) {
    list(message("m", kind, vars));
    LeanPlumMessage::show("tee");
    frames();
    const Rect area = areaOf(wayOut);
    // Checks the centre because that is the point tap() hits.
    EXPECT_TRUE((Rect{0, 0, 1024, 768}.contains(area.x + area.width / 2, area.y + area.height / 2))) << kind;
    tap(wayOut);
    expectAllGone();
  }
}

TEST_F(CampaignMessages, APictureThatFailsLeavesNothingBehind) {
  list(message("m", "Interstitial", R"({"Background image": "a.png"})"));
  for (const Answer& answer : {Answer{.kind = Answer::Kind::Silence}, Answer{.status = 404}, Answer{},
                               Answer{.body = "no picture"}}) {
    trouble = answer;
    events.clear();
    LeanPlumMessage::show("tee");
    EXPECT_TRUE(RefreshingData::isShown());
    EXPECT_TRUE(TimeMan::isPaused());
    // Long enough for an address that never answers to count as failed; the other three answers go
    // through the same wait.
    skipSeconds(30);
    EXPECT_THAT(events, ElementsAre("error tee"));
    expectAllGone();
  }
  // Failed tries leave the count at 0, so they use up none of a message's limits.
  EXPECT_EQ(LeanPlumMessage::getMessageByID("m")->getShownCount(), 0);
}

}  // namespace
