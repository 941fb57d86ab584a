/*
 * Checks how GameAssets finds texts and pictures in the user's storage, in the package and on a
 * server, and how it reports writes. The fixture replaces the platform's clock, timers, background
 * work, files and HTTP client with scripted ones. Nothing happens between calls of wait, which
 * moves all of them on in small steps. Tests can therefore place an answer just before or just
 * after a time limit.
 */
#include "game/kit/assets/GameAssets.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"

#include <gmock/gmock.h>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ScriptedHttpClient.h"
#include "platform/display/Display.h"

namespace {

using testing::ElementsAre;
using Root = Files::Root;

class GameAssetsTest : public testing::Test {
 protected:
  void SetUp() override {
    captureDebugOutput([](std::string_view) {});
    Platform& services = Platform::the();
    services.clock = clock;
    services.timers = timers;
    services.work = work;
    services.files = files;
    services.http = http;
    // The name of an asset is appended to this, which gives the addresses that the tests script
    // answers for.
    GameSettings::AssetsURL = "https://assets.test/";
    TimeMan::init(display);
  }
  void TearDown() override {
    TimeMan::init(display);
    GameSettings::restoreDefaults();
    // Puts empty services in place, so that the platform lets go of this test's clock, files and
    // client.
    Platform::the() = Platform();
    captureDebugOutput({});
  }

  void wait(double seconds) {
    // The clock moves before anything that reads it. Steps are whole, so the time is rounded up:
    // 0.12 seconds run three steps, 150 ms.
    for (double ms = seconds * 1000; ms > 0; ms -= 50) {
      clock->advance(50);
      timers->run();
      work->run();
      http->run();
      TimeMan::frameUpdate();
    }
  }
  std::string read(const std::string& name) {
    // Three results can be told apart: a text, a null answer and no answer at all. The callback
    // writes to this local variable, so the answer is expected within the 0.2 seconds below.
    std::string content = "(no answer)";
    GameAssets::getTextAsset(name, [&](const std::string* text) { content = text ? *text : "(none)"; });
    if (content == "(no answer)") wait(0.2);
    return content;
  }
  // Answers of loadImage: width of the picture, or 0.
  void load(const std::string& name) {
    // Answers are added in the order in which they arrive, so a test sees both a failure, as 0,
    // and an answer that hasn't come, as a missing entry.
    GameAssets::loadImage(
        name, [this](std::shared_ptr<Bitmap> loaded) { widths.push_back(loaded ? loaded->width() : 0); });
  }

  // Declared in the order of need: timers take the clock, files the work, and the client all
  // three.
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<Timers> timers = std::make_shared<Timers>(clock);
  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>();
  std::shared_ptr<MemoryFiles> files = std::make_shared<MemoryFiles>(work);
  std::shared_ptr<ScriptedHttpClient> http = std::make_shared<ScriptedHttpClient>(files, work, clock);
  Display display{1024, 768};
  // A real PNG 7 pixels wide, hence the 7 in the expected widths.
  const std::string picture = toText(encodePng(Bitmap(7, 5)));
  std::vector<int> widths;
};

TEST_F(GameAssetsTest, TheStoredCopyGoesBeforeThePackagedOne) {
  files->put(Root::Package, "texts/a.json", "packaged");
  EXPECT_EQ(read("texts/a.json"), "packaged");
  GameAssets::cacheAsset("texts/a.json", std::string("stored"));
  wait(0.1);
  EXPECT_EQ(read("texts/a.json"), "stored");
  GameAssets::deleteCachedAsset("texts/a.json");
  wait(0.1);
  // Deleting removes the stored copy alone, so the packaged text shows through again.
  EXPECT_EQ(read("texts/a.json"), "packaged");
  EXPECT_EQ(read("texts/b.json"), "(none)");
}

TEST_F(GameAssetsTest, AWriteIsReportedOnceWhateverBecomesOfIt) {
  std::vector<std::string> done;
  const auto write = [&](const std::string& name) {
    GameAssets::cacheAsset(name, std::string("text"), [&done, name](bool isWritten) {
      done.push_back(name + (isWritten ? "" : " failed"));
    });
  };
  files->failing = {"full"};
  write("full");
  write("good");
  wait(0.1);
  EXPECT_THAT(done, ElementsAre("full failed", "good"));
  done.clear();
  // The write now neither succeeds nor fails. After five seconds there is still no report.
  files->holdWrites();
  write("slow");
  wait(5);
  EXPECT_THAT(done, ElementsAre());
  // This empties TimeMan's list of calls, and the report of failure must come all the same.
  TimeMan::clearAllCalls();  // a hole ends
  while (TimeMan::getCurrTime() < 11) wait(0.1);
  EXPECT_THAT(done, ElementsAre("slow failed"));
  files->releaseWrites();
  wait(1);
  // The write does succeed in the end and the file is there, but its caller has had an answer and
  // must not get a second one.
  EXPECT_THAT(done, ElementsAre("slow failed"));
  EXPECT_EQ(files->text(Root::Storage, "slow"), "text");
}

TEST_F(GameAssetsTest, ServerPicturesAreStoredWhenTheyArePictures) {
  http->answer("https://assets.test/card.png", {.body = picture}, 1);
  load("card.png");
  wait(0.5);
  load("card.png");  // from the store
  wait(0.5);
  EXPECT_THAT(widths, ElementsAre(7, 7));
  // A single request for two loads proves that the second came from storage.
  EXPECT_EQ(http->requests.size(), 1u);

  // The first answer is no picture, so it gives 0 and must not be stored. The second load then
  // asks the server again and gets 7.
  http->answer("https://assets.test/gone.png", {.body = "<html>sorry</html>"}, 1);
  http->answer("https://assets.test/gone.png", {.body = picture}, 1);
  load("gone.png");
  wait(0.5);
  load("gone.png");
  wait(0.5);
  EXPECT_THAT(widths, ElementsAre(7, 7, 0, 7));

  // The first 40 characters of the PNG can't be decoded. The load that meets them gives 0, and the
  // next gives 7, so the broken copy no longer stands in the way.
  files->put(Root::Storage, "cut.png", picture.substr(0, 40));
  http->answer("https://assets.test/cut.png", {.body = picture}, 1);
  load("cut.png");
  wait(0.5);
  load("cut.png");
  wait(0.5);
  EXPECT_THAT(widths, ElementsAre(7, 7, 0, 7, 0, 7));
}

TEST_F(GameAssetsTest, ALateServerPictureIsStoredForTheNextTime) {
  http->answer("https://assets.test/late.png", {.body = picture, .delayMs = 6000});
  load("late.png");
  // The answer needs 6 seconds, but the caller is told 0 after about 5. The picture arrives later
  // without a second call, and the next load finds it stored.
  wait(4.9);
  EXPECT_THAT(widths, ElementsAre());
  wait(0.2);
  EXPECT_THAT(widths, ElementsAre(0));
  wait(2);
  load("late.png");
  wait(0.5);
  EXPECT_THAT(widths, ElementsAre(0, 7));
  EXPECT_EQ(http->requests.size(), 1u);
}

}  // namespace
