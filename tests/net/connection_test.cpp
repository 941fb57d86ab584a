/*
 * Drives a ServerConnection against a scripted server in stepped time and checks what goes out, in
 * which order, and how requests end. A test queues messages with send() or signIn(), pass() moves
 * the clock and runs HTTP and timers, and callbacks write results through note() into outcomes,
 * while posted() decodes the recorded requests. The fixture's own sign-in takes session 1 and
 * request number 1, so a test's first request carries number 2. The last test leaves the
 * connection aside and checks RestHelper::checkOnline with canned answers.
 */
#include <gmock/gmock.h>

#include "framework/Console.h"
#include "net/RestHelper.h"
#include "net/ServerConnection.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"
#include "standin/ScriptedFront.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Fault = standin::ScriptedFront::Fault;
using Lines = std::vector<std::string>;

// A connection to the stand-in, signed in as "ann" with session 1.
class ConnectionTest : public testing::Test {
 protected:
  // The members below are initialized before this body runs, so the connection is made before the
  // platform services are installed.
  ConnectionTest() {
    Platform::install({.clock = clock, .timers = std::make_shared<Timers>(clock), .http = http});
    captureDebugOutput([this](std::string_view line) { log += line; });
    front->server.acceptsToken = nullptr;
    front->connect(*http);
    signIn("ann");
    pass(100);
    // The sign-in has been played through by now; wiping its traces lets a test see only its own
    // traffic.
    http->requests.clear();
    outcomes.clear();
  }
  // The capture writes into log, a member, so it must end before the fixture goes.
  ~ConnectionTest() override { captureDebugOutput({}); }

  // Time moves in steps of 10 ms, and each step serves the HTTP client before the timers. A chain
  // of requests needs several such rounds, so one large jump would not do: pass(200) gives 20 of
  // them.
  void pass(int ms) {
    for (; ms > 0; ms -= 10) {
      clock->advance(10);
      http->run();
      Platform::the().timers->run();
    }
  }

  void signIn(const std::string& name) {
    connection->signIn(
        {Identity::Kind::Maker, name, name + "@example.org", "secret-token"}, {},
        [this, name](const NetError* error, const messages::SignInReply*) { note(name, error); });
  }

  void send(const std::string& name) {
    // The name travels as the prefs text, so one string identifies a request in posted(), in
    // outcomes and in the player stored by the server.
    messages::SetPrefs message;
    message.set_prefs(name);
    connection->sendMessage(message,
                            [this, name](const NetError* error, auto*, auto&) { note(name, error); });
  }

  void note(const std::string& name, const NetError* error) {
    // Success leaves the bare name; a failure adds its kind and code, as in "refused ServerError
    // 7".
    outcomes.push_back(error ? name + " " + error->kind + " " + std::to_string(error->code) : name);
  }

  // What went out: its name, its session, its number.
  Lines posted() const {
    Lines lines;
    for (const HttpRequest& post : http->requests) {
      const wire::Request request = *wire::decodeRequest(std::get<Bytes>(post.body));
      // A SetPrefs is listed under its text, another message under its type: "A 1 2" is the
      // SetPrefs with text A, sent in session 1 as number 2.
      const auto* prefs = dynamic_cast<const messages::SetPrefs*>(request.message.get());
      lines.push_back((prefs ? prefs->prefs() : request.message->GetDescriptor()->name()) + " " +
                      std::to_string(request.session.id) + " " + std::to_string(request.number));
    }
    return lines;
  }

  std::string prefsOf(const std::string& name) {
    return standin::Player::find(front->server, messages::SignIn::TAVID_LOGIN, name)->prefs;
  }

  // The order of these members matters: the HTTP client takes the clock and the work declared
  // above it, and the connection takes its URL from the front's configuration.
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>();
  std::shared_ptr<ScriptedHttpClient> http =
      std::make_shared<ScriptedHttpClient>(std::make_shared<MemoryFiles>(work), work, clock);
  std::shared_ptr<standin::ScriptedFront> front = std::make_shared<standin::ScriptedFront>();
  std::shared_ptr<ServerConnection> connection =
      make<ServerConnection>(front->server.configuration["ServerURL"]);
  Lines outcomes;
  std::string log;
};

TEST_F(ConnectionTest, RequestsThatMeetAnExpiredSessionShareOneSignIn) {
  front->server.forgetSessions();
  for (const char* name : {"A", "B", "C"}) send(name);
  pass(200);
  // B left before A's refusal was read, so it still carries session 1. Once the session is known
  // to be gone, C goes out with 0, followed by the one sign-in; the refusals of B and C start no
  // other. The three then go again in their old order, in session 2 and with new numbers.
  EXPECT_THAT(posted(), ElementsAre("A 1 2", "B 1 3", "C 0 4", "SignIn 0 5", "A 2 6", "B 2 7", "C 2 8"));
  EXPECT_THAT(outcomes, ElementsAre("A", "B", "C"));
  EXPECT_THAT(log, HasSubstr("sendMessage"));
  EXPECT_THAT(log, Not(testing::AnyOf(HasSubstr("secret-token"), HasSubstr("example.org"))));
}

TEST_F(ConnectionTest, ARequestBehindTheSignInNeedsNoSecondOne) {
  front->server.forgetSessions();
  send("A");
  pass(10);
  send("B");
  pass(200);
  // B leaves before the reply to the sign-in is read and so carries session 0. Its refusal must
  // lead to a retry in the new session, not to another sign-in.
  EXPECT_THAT(posted(), ElementsAre("A 1 2", "SignIn 0 3", "B 0 4", "A 2 5", "B 2 6"));
}

TEST_F(ConnectionTest, AServerThatNeverTakesTheSessionIsNotAskedForEver) {
  // Refusal code 1 leads to a new sign-in and another try, unlike the 7 in the next test. Three in
  // a row use up the tries of A.
  for (int i = 0; i < 3; ++i) front->failNext("SetPrefs", {Fault::Refuse, 1});
  send("A");
  pass(200);
  EXPECT_EQ(front->received()["SetPrefs"], 3);

  front->server.forgetSessions();
  front->failNext("SignIn", {Fault::Refuse, 1});
  send("B");
  pass(200);
  EXPECT_THAT(outcomes, ElementsAre("A ServerError 1", "B ServerError 1"));
  // The count fits one sign-in by the fixture, two between the three tries of A, and the refused
  // one for B.
  EXPECT_EQ(front->received()["SignIn"], 4);
  EXPECT_FALSE(connection->Connected);
}

TEST_F(ConnectionTest, EveryFailureEndsItsRequestOnceAndTheQueueMovesOn) {
  // Each of the first four SetPrefs takes one of these faults, in order; "sound" comes fifth and
  // meets none.
  for (const Fault fault : {Fault{Fault::Drop}, {Fault::Garbage}, {Fault::Refuse, 7}, {Fault::Stall}}) {
    front->failNext("SetPrefs", fault);
  }
  for (const char* name : {"dropped", "garbled", "refused", "stalled"}) send(name);
  connection->sendMessage(messages::GameStart(),
                          [&](auto* error, auto*, auto&) { note("incomplete", error); });
  // The exception must stay within this callback, or "sound" behind it would not go out.
  connection->sendMessage(messages::GetPlayerInfo(), [] { throw std::runtime_error("a faulty caller"); });
  send("sound");
  // Just short of 30 s the stalled request is still waited for and holds back what is queued
  // behind it. Its limit runs out during the next pass, and the rest follows.
  pass(29900);
  EXPECT_THAT(outcomes, ElementsAre("dropped ioError 0", "garbled unreadable 0", "refused ServerError 7"));
  outcomes.clear();
  pass(60000);
  EXPECT_THAT(outcomes, ElementsAre("stalled ioError 0", "incomplete error 0", "sound"));

  connection->SimulateNoNet = true;
  send("simulated");
  pass(210);
  EXPECT_EQ(outcomes.back(), "simulated ioError 0");
  // The stored text is still the earlier one, so the simulated failure kept the request from the
  // server.
  EXPECT_EQ(prefsOf("ann"), "sound");
}

TEST_F(ConnectionTest, TheNextRequestLeavesBeforeAReplyIsReadButAfterAnErrorIsTold) {
  std::vector<std::size_t> postedByThen;
  front->failNext("GetPlayerInfo", {Fault::Drop});
  for (int i = 0; i < 3; ++i) {
    connection->sendMessage(messages::GetPlayerInfo(),
                            [&] { postedByThen.push_back(http->requests.size()); });
  }
  pass(100);
  // When the drop is told, only that request has gone out, so its caller can react before the next
  // one leaves. When the second reply is read, the third request is already out, which makes 3 for
  // both.
  EXPECT_THAT(postedByThen, ElementsAre(1, 3, 3));
}

TEST_F(ConnectionTest, NotificationsComeInOrderBeforeTheirReply) {
  front->server.on<messages::SetPrefs, messages::SetPrefsReply>([](standin::Call& call, auto&, auto&) {
    messages::ClearNotification pushed;
    // One object serves both ids, so copyOf() must take a snapshot of it. Neither the Keepalives
    // in between, for which the test sets no handler, nor the exception thrown by the handler
    // below may stop the delivery.
    for (const int id : {5, 6}) {
      pushed.set_notification_id(id);
      call.pushed.insert(call.pushed.end(), {wire::copyOf(pushed), wire::copyOf(messages::Keepalive())});
    }
  });
  connection->setHandler(messages::ClearNotification(), [&](const wire::Message& pushed) {
    outcomes.push_back(pushed.ShortDebugString());
    throw std::runtime_error("a faulty handler");
  });
  send("A");
  pass(100);
  EXPECT_THAT(outcomes, ElementsAre("notification_id: 5", "notification_id: 6", "A"));
}

TEST_F(ConnectionTest, APlayersRequestsNeverGoOutAsTheNextPlayers) {
  send("A");
  send("B");
  connection->disconnect();
  signIn("bob");
  pass(100);
  // Both requests were queued before the disconnect and still go out as ann's; B, the later one,
  // is what remains.
  EXPECT_EQ(prefsOf("ann"), "B");

  front->server.forgetSessions();
  // C finds bob's session gone. Renewing it would mean signing bob in again after the player has
  // changed, so C ends with the refusal instead.
  send("C");
  signIn("cat");  // overtaken by the next change
  connection->disconnect();
  signIn("dan");
  pass(200);
  EXPECT_THAT(outcomes, ElementsAre("A", "B", "bob", "C ServerError 1", "cat error 0", "dan"));
  send("D");
  pass(100);
  // Joined, the three texts give "D" only if one player has it and the other two have none.
  EXPECT_EQ(prefsOf("bob") + prefsOf("cat") + prefsOf("dan"), "D");
}

TEST_F(ConnectionTest, AStalledRequestOfTheFormerPlayerDoesNotHoldUpTheNextOne) {
  front->failNext("SetPrefs", {Fault::Stall});
  for (const char* name : {"stalled", "behind it"}) send(name);
  connection->disconnect();
  pass(10000);  // nobody waits yet
  signIn("bob");
  pass(4900);
  EXPECT_THAT(outcomes, ElementsAre());
  // The stalled request gets about 5 s more, counted from bob's sign-in and not from the
  // disconnect: nothing is told after 4.9 s, and by 5.1 s all three have ended. The request behind
  // it is given up with playerChanged rather than sent for bob.
  pass(200);
  EXPECT_THAT(outcomes, ElementsAre("stalled ioError 0", "behind it playerChanged 0", "bob"));
  // Runs past the request's ordinary limit, which must not end it a second time.
  pass(60000);
  EXPECT_EQ(outcomes.size(), 3u);
  EXPECT_EQ(prefsOf("ann") + prefsOf("bob"), "");
}

TEST_F(ConnectionTest, TheOnlineCheckTakesAnyBodyInTime) {
  using Answer = ScriptedHttpClient::Answer;
  // The last two cases close in on a limit of 9 s. Before it, any of these non-empty bodies will
  // do, even a web page, unless the status is an error.
  const std::pair<Answer, bool> cases[] = {{{.body = "<html>"}, true},
                                           {{.body = ""}, false},
                                           {{.body = "ok", .status = 404}, false},
                                           {{.body = "ok", .delayMs = 8900}, true},
                                           {{.body = "ok", .delayMs = 9100}, false}};
  for (const auto& [answer, isOnline] : cases) {
    http->answer("https://assets.test/netcheck?t=17", answer, 1);
    std::vector<bool> answers;
    RestHelper::checkOnline("https://assets.test/netcheck", [&](bool online) { answers.push_back(online); });
    pass(10000);
    EXPECT_THAT(answers, ElementsAre(isOnline));
  }
  EXPECT_THAT(log, Not(HasSubstr("?t=")));
  // An answer in time must also stop the timer that guards the limit.
  EXPECT_EQ(Platform::the().timers->runningCount(), 0);
}

}  // namespace
