/*
 * Checks RaveInterface against a scripted extension: which caller gets which answer, and what
 * happens when none comes. A request to the extension carries a response id as its last argument,
 * and a test answers by raising a status under that id, in an order of its choice. currentUser is
 * what the extension reports as the user at that moment, and pass() lets time limits run out.
 * RaveInterface keeps its state between static calls, so the set-up begins with forgetRun().
 */
#include <gmock/gmock.h>

#include "framework/Console.h"
#include "net/social/RaveBase.h"
#include "net/social/RaveInterface.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/services/ScriptedExtensions.h"

namespace {

using testing::ElementsAre;
using Verdict = RaveInterface::Verdict;

class SocialService : public testing::Test {
 protected:
  void SetUp() override {
    RaveInterface::forgetRun();
    Platform::the().clock = clock;
    Platform::the().timers = std::make_shared<Timers>(clock);
    Platform::the().extensions = extensions;
    extensions->contexts[std::string(RaveBase::ExtensionId) + "/"] = extension;
    // The user is read through a pointer at each call, so a test can change currentUser at any
    // time after the set-up.
    extension->answers["getCurrentUser"] = [user = &currentUser](const ValueList&) { return *user; };
    Console::setSink([log = &log](const Console::LogItem& item) { *log += item.text + "\n"; });
  }
  // The sink writes into log, a member, and must be gone before the fixture is.
  void TearDown() override { Console::setSink(nullptr); }

  void start(const char* user = R"({"raveId": "7", "email": "ann@example.org", "facebookId": "null"})") {
    currentUser = valueOf(user);
    RaveInterface::init({}, {});
    // Answers the call that init() has just made. It used response number 1, which is why the
    // tests see numbers from 2 on.
    answerLast("{}");
  }

  static Value valueOf(const char* json) { return valueFromJson(*parseJson(json)); }
  // Looks at the most recent call only, so a test that needs the id later has to keep it before it
  // makes another call.
  std::string lastResponseId() const { return extension->calls.back().arguments.back().text(); }
  void answerLast(const char* json) { extension->status(lastResponseId(), json); }
  void pass(double ms) {
    clock->advance(ms);
    Platform::the().timers->run();
  }

  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<ScriptedExtensions> extensions = std::make_shared<ScriptedExtensions>();
  std::shared_ptr<ScriptedExtension> extension = make<ScriptedExtension>();
  Value currentUser;
  std::string log;
};

TEST_F(SocialService, EachAnswerReachesItsOwnCallerOnceAndNotTheLog) {
  start();
  std::vector<std::string> tokens, ids;
  for (const std::string caller : {"a", "b", "c", "d"}) {
    RaveInterface::getAuthToken(
        [&, caller](const std::string& token) { tokens.push_back(caller + ":" + token); });
    ids.push_back(lastResponseId());
  }
  EXPECT_THAT(ids, ElementsAre("getAccessToken2", "getAccessToken3", "getAccessToken4", "getAccessToken5"));

  extension->status(ids[1], R"({"accessToken": "secret2"})");
  extension->status("loginStatus", R"({"loggedIn": true})");
  extension->status(ids[0], R"({"accessToken": "secret1"})");
  // An id is spent by its first answer, so this repeat reaches nobody.
  extension->status(ids[0], R"({"accessToken": "secret again"})");
  extension->status(ids[2], "<html>");
  // One millisecond short of the 30 s limit: b, a and c have their answers, c an empty token
  // because its text was unreadable. The next millisecond ends the wait of d, also with an empty
  // token.
  pass(29999);
  EXPECT_EQ(tokens.size(), 3u);
  pass(1);
  extension->status(ids[3], R"({"accessToken": "secret too late"})");
  EXPECT_THAT(tokens, ElementsAre("b:secret2", "a:secret1", "c:", "d:"));
  EXPECT_THAT(log, testing::Not(testing::ContainsRegex("secret|ann@")));
}

TEST_F(SocialService, OnlyARefusalCountsAgainstALogin) {
  start();
  std::vector<Verdict> verdicts;
  // The empty text means no answer at all: the loop then lets 30 s pass. The verdict is Unanswered
  // rather than Refused, so silence doesn't count as a rejected login.
  for (const char* answer : {R"({"accessToken": "t"})", R"({"error": "revoked"})", ""}) {
    RaveInterface::verifyLoginAuth([&](Verdict verdict) { verdicts.push_back(verdict); });
    *answer ? answerLast(answer) : pass(30000);
  }
  EXPECT_THAT(verdicts, ElementsAre(Verdict::Valid, Verdict::Refused, Verdict::Unanswered));
}

TEST_F(SocialService, AfterSigningOutTheCallerWaitsForTheGuestButNotForEver) {
  for (const bool guestComes : {true, false}) {
    // The second round goes on with the run started in the first and only swaps the user.
    guestComes ? start() : void(currentUser = valueOf(R"({"raveId": "8"})"));
    std::vector<std::string> idsAtTheEnd;
    RaveInterface::showAccountScreen([&](bool) { idsAtTheEnd.push_back(RaveInterface::getRaveID()); });
    const std::string scene = lastResponseId();
    pass(600000);  // a scene has no time limit
    // After signing out there is no user for a while, and the callback has to wait for the guest
    // who follows.
    currentUser = Value();
    extension->status(scene, R"({"signedOut": true})");
    EXPECT_TRUE(idsAtTheEnd.empty());

    // Without a guest the wait ends within 10 s and the id is empty. The guest who comes
    // afterwards must not set off the callback again, so the list still has one entry.
    if (!guestComes) pass(10000);
    currentUser = valueOf(R"({"raveId": "9", "isGuest": true})");
    extension->status("loginStatus", R"({"loggedIn": true})");
    pass(10000);
    EXPECT_THAT(idsAtTheEnd, ElementsAre(guestComes ? "9" : ""));
  }
}

TEST_F(SocialService, UsersAreGatheredInOneAnswerAndKept) {
  start();
  extension->answers["getUser"] = [](const ValueList& id) {
    return id[0].text() == "1" ? valueOf(R"({"raveId": "1", "displayName": "Bo", "facebookId": "null"})")
                               : Value();
  };
  std::vector<RaveInterface::UsersByID> answers;
  const Callback<const RaveInterface::UsersByID&> keep = [&](const auto& users) { answers.push_back(users); };
  // The empty id makes no call, so users 1 and 2 get the response numbers 2 and 3. The answer
  // comes once both are settled, in whichever order, and leaves out user 2, who failed.
  RaveInterface::getUsers({"1", "", "2"}, keep);
  extension->status("updateUser3", R"({"error": "unknown"})");
  EXPECT_TRUE(answers.empty());
  extension->status("updateUser2", "{}");
  // No status follows this call, so its answer must come from the user kept by the first one.
  RaveInterface::getUsers({"1"}, keep);

  ASSERT_EQ(answers.size(), 2u);
  for (const auto& users : answers) {
    ASSERT_EQ(users.size(), 1u);
    EXPECT_EQ(users.at("1").displayName, "Bo");
    // The text "null" from the extension must come out as an empty id.
    EXPECT_EQ(users.at("1").facebookId, "");
  }
}

TEST_F(SocialService, AFailedStartOrAMissingExtensionLeavesNobodyWaiting) {
  const auto countAnswers = [&] {
    int answers = 0;
    const auto count = [&] { ++answers; };
    RaveInterface::getAuthToken(count);
    RaveInterface::loginWithFacebook(count);
    RaveInterface::getUser("1", count);
    RaveInterface::showAccountScreen(count);
    RaveInterface::loginAsGuest(count);
    // Runs what is due without moving the time, so an answer that needed a time limit to run out
    // would not be counted.
    pass(0);
    return answers;
  };
  // Takes the extension away but keeps the map, so that the second half of the test can put it
  // back.
  const auto contexts = std::exchange(extensions->contexts, {});
  std::vector<bool> starts;
  RaveInterface::init({}, [&](bool isStarted) { starts.push_back(isStarted); });
  EXPECT_FALSE(RaveInterface::isSupported());
  EXPECT_EQ(countAnswers(), 5);

  extensions->contexts = contexts;
  RaveInterface::init({}, [&](bool isStarted) { starts.push_back(isStarted); });
  pass(30000);
  // Without the extension there is nothing to wait for, and the start is reported as true. The
  // second start has an extension that doesn't answer, and is told false once 30 s are over.
  EXPECT_THAT(starts, ElementsAre(true, false));
  EXPECT_EQ(countAnswers(), 5);
}

}  // namespace
