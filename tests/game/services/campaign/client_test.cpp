/*
 * Checks the campaign client from the outside, by the batches it sends and by the settings, files
 * and log lines its answers lead to. Actions gather in a queue that leaves when ten are waiting or
 * when 600 s have passed since the last batch, and only one batch is under way at a time. Many
 * tests therefore fill a batch with exactly ten actions, or skip 601 s to have a smaller one sent.
 * Start and stop do not wait for the queue to fill.
 */
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/kit/loading/DownloadQueue.h"
#include "game/services/campaign/CampaignTest.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/purchases/InAppProduct.h"
#include "platform/data/Files.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

struct CampaignClient : CampaignTest {
  static void track(int count) {
    for (int i = 0; i < count; ++i) LeanPlum::track("event");
  }

  Names fetchFiles() {
    // Asking to be called after the downloads is what sets them going.
    DownloadQueue::callAfterDownloadComplete([] {});
    frames(30);
    Names names;
    for (const auto& asset : Downloads::records()) names.push_back(asset->filename);
    return names;
  }
};

TEST_F(CampaignClient, SendsTenActionsTogetherAndOneBatchAtATime) {
  delayMs = 9000;
  start();
  ASSERT_EQ(batches.size(), 1u);
  EXPECT_THAT(actionsOf(0), ElementsAre("start"));
  for (int i = 1; i <= 9; ++i) LeanPlum::track("hole_start", i, "", parse(R"({"hole": 3})"));
  // The reply to the start is in by now, so it is only the number of actions, nine, that holds the
  // batch back.
  skipSeconds(9);
  EXPECT_EQ(batches.size(), 1u);

  // The tenth action sends the batch at once.
  LeanPlum::advance("hole_unlock", "4");
  ASSERT_EQ(batches.size(), 2u);
  ASSERT_EQ(batches[1].size(), 10u);
  for (std::size_t i = 0; i < 9; ++i) EXPECT_EQ(batches[1][i]["value"], i + 1);
  EXPECT_EQ(batches[1][0]["params"], R"({"hole":3})");
  // Empty details are left out of an action and not sent as empty strings.
  EXPECT_FALSE(batches[1][0].contains("info"));
  EXPECT_EQ(batches[1][9]["info"], "4");
  EXPECT_FALSE(batches[1][9].contains("params"));

  // More than ten, but the batch before is still waiting for its reply. Even after the reply they
  // stay until the timer, at 9 + 592 = 601 s.
  track(12);
  skipSeconds(9);
  EXPECT_EQ(batches.size(), 2u);
  skipSeconds(592);  // the timer counts from the last batch
  ASSERT_EQ(batches.size(), 3u);
  EXPECT_EQ(batches[2].size(), 12u);
}

TEST_F(CampaignClient, SaysWhoIsAsking) {
  start();
  const std::string& url = requests.at(0).url;
  const FormFields query = formDecode(url.substr(url.find('?') + 1));
  EXPECT_EQ(formValue(query, "action"), "multi");
  EXPECT_EQ(formValue(query, "clientKey"), GameSettings::LeanPlumClientKey);
  EXPECT_EQ(formValue(query, "apiVersion"), "1.0.6");
  EXPECT_THAT(formValue(query, "time"), testing::StartsWith("17672256"));
  // Without this check, the comparisons below would also hold for two empty ids.
  EXPECT_NE(LeanPlum::getDeviceID(), "");
  EXPECT_EQ(formValue(query, "deviceId"), LeanPlum::getDeviceID());
  EXPECT_EQ(batches[0][0]["deviceId"], LeanPlum::getDeviceID());
  EXPECT_EQ(batches[0][0]["versionName"], "35584");
  EXPECT_FALSE(batches[0][0].contains("userId"));

  const std::string first = LeanPlum::getDeviceID();
  LeanPlum::init();
  EXPECT_EQ(LeanPlum::getDeviceID(), first);
}

TEST_F(CampaignClient, ReportsAPurchaseAndADevelopersDevice) {
  start();
  frames();
  InAppProduct product;
  product.SKU = "lives-fill";
  product.VendorID = "shop.lives";
  product.price = "0.99";
  EventUtils::logPurchaseComplete(product, "");
  LeanPlum::registerDevice("ann@club.test");
  // Set only after the start has been answered, so that just the next batch is refused.
  trouble = {.body = R"({"response": [{"success": false}, {"success": false}]})"};
  skipSeconds(601);

  ASSERT_THAT(actionsOf(1), ElementsAre("track", "registerDevice"));
  const Json& purchase = batches[1][0];
  EXPECT_EQ(purchase["event"], "purchase");
  EXPECT_EQ(purchase["value"], 0);
  EXPECT_EQ(purchase["info"], "shop.lives");
  EXPECT_EQ(purchase["params"], R"({"sku":"lives-fill","id":"shop.lives","price":"0.99"})");
  EXPECT_EQ(batches[1][1]["email"], "ann@club.test");
  EXPECT_THAT(log, HasSubstr("failed leanplum request: registerDevice"));
  // The log names the action that failed, but not the address that was sent with it.
  EXPECT_THAT(log, Not(HasSubstr("ann@")));
}

TEST_F(CampaignClient, EchoesTheExperimentsThatThePlayerIsIn) {
  start();
  // Only the first one counts as an experiment: the second and third put the player in no group,
  // and the last lacks the prefix.
  offer(R"("vars": {"kontagent_pile": "short", "kontagent_a": "none", "kontagent_b": "", "other_c": "x"})");
  Names echoes = EventUtils::log();
  std::erase_if(echoes, [](const std::string& line) { return !line.starts_with("test_group_fire"); });
  EXPECT_THAT(echoes, ElementsAre(testing::AllOf(HasSubstr("ab_test"), HasSubstr("experiment=pile"),
                                                 HasSubstr("experiment_group=short"))));
}

TEST_F(CampaignClient, StartsRightBehindItsStopWhateverBecomesOfThat) {
  start();
  // The second round loses the stop on its way, and the start must follow even so.
  for (const bool isLost : {false, true}) {
    frames();
    batches.clear();
    if (isLost) trouble = {.kind = Answer::Kind::IoError};
    LeanPlum::stop();
    LeanPlum::start();
    // The start waits until the fate of the stop is known and then goes out in a batch of its own.
    ASSERT_EQ(batches.size(), 1u);
    EXPECT_THAT(actionsOf(0), ElementsAre("stop"));
    frames();
    ASSERT_EQ(batches.size(), 2u);
    EXPECT_THAT(actionsOf(1), ElementsAre("start"));
  }
}

TEST_F(CampaignClient, SendsNothingWhilePaused) {
  start();
  frames();
  LeanPlum::pauseSession();
  LeanPlum::pauseSession();
  // Longer than the 600 s of the timer, which must not send anything during a pause.
  skipSeconds(700);
  LeanPlum::resumeSession();
  LeanPlum::resumeSession();
  // The timer begins anew at the resume, so 599 s are not enough and 601 are. The doubled calls
  // leave only one action each.
  skipSeconds(599);
  EXPECT_EQ(batches.size(), 1u);
  skipSeconds(2);
  EXPECT_THAT(actionsOf(1), ElementsAre("pauseSession", "resumeSession"));
}

TEST_F(CampaignClient, FallsBackOnTheStoredVariablesAndReleasesWhoWaits) {
  startResponse = R"({"success": true})";  // which leaves them unknown
  start();
  // Well-formed JSON, but nested a thousand levels deep.
  const std::string deep = std::string(1000, '[') + std::string(1000, ']');
  const Answer troubles[] = {{.kind = Answer::Kind::IoError},
                             {.kind = Answer::Kind::Silence},
                             {.body = "<html>"},
                             {.body = "7"},
                             {.body = R"({"response": []})"},
                             {.body = R"({"response": [{"success": false, "vars": {"FireModeTime": 1}}]})"},
                             {.body = R"({"response": [{"success": true, "messages": )" + deep + "}]}"}};
  for (const Answer& answer : troubles) {
    SCOPED_TRACE(answer.body.substr(0, 50));
    trouble.reset();
    // Makes the variables unknown again, so that the callbacks below have something to wait for.
    offer(R"("vars": null)");
    LocalStorage::setAbvars(parse(R"({"FireModeTime": 7.5})"));
    // Differs from the stored 7.5, which shows that the fallback really loads the stored value.
    GameSettings::FireModeTime = 2;
    std::string order;
    LeanPlum::ensureHasVariables([&] { order += "a"; });
    LeanPlum::ensureHasVariables([&] { order += "b"; });
    frames();
    EXPECT_EQ(order, "");

    trouble = answer;
    LeanPlum::start();
    // Long enough for the service that does not answer to be given up.
    skipSeconds(10);
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(GameSettings::FireModeTime, 7.5);
  }
  EXPECT_THAT(log, HasSubstr("error sending multi request"));
  EXPECT_THAT(log, Not(HasSubstr(GameSettings::LeanPlumClientKey)));
  EXPECT_THAT(log, Not(HasSubstr(LeanPlum::getDeviceID())));
}

TEST_F(CampaignClient, GivesResponsesToTheActionsOfTheirOwnBatch) {
  start();
  frames();
  trouble = {.kind = Answer::Kind::IoError};
  // With the nine that follow, this fills a batch that is lost. Its request for variables must not
  // claim a response from the next batch.
  LeanPlum::getVars();
  track(9);
  frames();

  const auto setting = [](int value) {
    return R"({"success": true, "vars": {"FireModeTime": )" + std::to_string(value) + "}}";
  };
  // The next batch is one event, a request for variables, seven events and another request. By
  // position, the 2 belongs to the first request, while 1 and 3 fall to events and are ignored.
  trouble = {.body = R"({"response": [)" + setting(1) + "," + setting(2) + "," + setting(3) + "]}"};
  track(1);
  LeanPlum::getVars();
  track(7);
  LeanPlum::getVars();  // the reply is too short for it
  frames();
  EXPECT_EQ(batches.back().size(), 10u);
  EXPECT_EQ(GameSettings::FireModeTime, 2);
  EXPECT_EQ(LocalStorage::abvars(), parse(R"({"FireModeTime": 2})"));
}

TEST_F(CampaignClient, WithoutAServiceNobodyWaits) {
  start("");
  int calls = 0;
  LeanPlum::ensureHasVariables([&] { ++calls; });
  // Counts only a call without content, so 2 in the end means that both callbacks ran and that the
  // file was reported as missing.
  LeanPlum::downloadFile("a.png", [&](const Bytes* content) { calls += !content; });
  LeanPlum::pauseSession();
  LeanPlum::resumeSession();
  LeanPlum::stop();
  LeanPlum::start();
  track(10);
  frames();
  EXPECT_EQ(calls, 2);
  EXPECT_TRUE(requests.empty());
}

TEST_F(CampaignClient, FallsSilentWhenSettingsSwitchItOff) {
  start();
  offer(R"("vars": {"LeanPlumEnabled": false})");
  requests.clear();
  // Enough to fill a batch, and the 601 s below would be enough for the timer, yet neither sends
  // anything.
  track(10);
  LeanPlum::downloadFile("a.png", [] {});
  LeanPlum::stop();
  LeanPlum::start();
  skipSeconds(601);
  EXPECT_TRUE(requests.empty());
}

TEST_F(CampaignClient, KeepsTheListedFilesAndNoOthers) {
  files = {{"A", "one"}, {"B", "two"}};
  start();
  // Each key is the name to store under and each value the name to ask for. Backslashes are
  // dropped from the key before it is judged, so the fourth name turns into ../up.txt and is
  // refused like the third.
  offer(R"("vars": {"download": {"a\\.txt": "A", "sub/b.txt": "B", "../up.txt": "A", ".\\./up.txt": "A",
                                 "/etc/up.txt": "A"}})");
  EXPECT_THAT(fetchFiles(), ElementsAre("a.txt", "sub/b.txt"));
  EXPECT_EQ(Platform::the().files->read(Files::Root::Storage, "sub/b.txt"), toBytes("two"));
  EXPECT_THAT(log, HasSubstr("refused file name ../up.txt"));

  offer(R"("vars": {"download": {"sub/b.txt": "B"}})");
  // Clears the request of the start itself, so that only downloads would count below.
  requests.clear();
  EXPECT_THAT(fetchFiles(), ElementsAre("sub/b.txt"));
  // A file that is no longer listed is deleted, while one that is still listed unchanged is kept
  // without being fetched again.
  EXPECT_FALSE(Platform::the().files->exists(Files::Root::Storage, "a.txt"));
  EXPECT_TRUE(requests.empty());
}

}  // namespace
