/*
 * Plays the intro against a scripted video extension that reports whatever position the test sets.
 * A test installs the player, starts the intro, moves the film with jumpTo() and sends the status
 * messages that a native player would send. It then looks at the captions on screen, at the calls
 * the player received and at how often the intro reported its end. The player has to be installed
 * before start(), since an intro that finds none ends by itself.
 */
#include "game/screens/title/Intro.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/AppSettings.h"
#include "game/kit/assets/VortVideo.h"
#include "game/screens/menus/MenuTest.h"
#include "native/VideoContext.h"
#include "platform/services/ScriptedExtensions.h"

namespace {

// A player without pictures, whose position the test sets.
class IntroTest : public MenuTest {
 protected:
  // The position is read through the fixture on each call, so later jumps reach a player that is
  // already installed. Init() comes last, when the extension table and the answers are in place.
  void installPlayer(bool starts) {
    const auto extensions = std::make_shared<ScriptedExtensions>();
    extensions->contexts[std::string(VideoContext::ExtensionId) + "/VideoContext"] = player;
    player->answers["PlayVideo"] = [starts](const ValueList&) { return Value(starts); };
    player->answers["GetCurrentPosition"] = [this](const ValueList&) { return Value(positionMs); };
    Platform::the().extensions = extensions;
    VideoContext::Instance().Init();
  }
  void start() {
    Intro::start([this] { ++timesDone; });
  }
  // The half second lets the intro ask for the new position and act on it.
  void jumpTo(int ms) {
    positionMs = ms;
    game.passSeconds(0.5);
  }
  long timesCalled(const std::string& method) const {
    return std::ranges::count(player->calls, method, &ScriptedExtension::Call::method);
  }

  std::shared_ptr<ScriptedExtension> player = make<ScriptedExtension>();
  int positionMs = 0, timesDone = 0;
};

TEST_F(IntroTest, CaptionsFollowTheFilmAndItsLastThreeFormOneLine) {
  installPlayer(true);
  start();
  jumpTo(10'000);
  EXPECT_TRUE(shows(L["INTRO_ANGRY"]));
  jumpTo(26'500);
  game.passSeconds(3);  // the earlier caption's time runs out
  jumpTo(28'000);
  jumpTo(29'300);

  const Sight sight;
  std::vector<double> middles;
  for (const char* key : {"INTRO_ITSTIME", "INTRO_TOKICK", "INTRO_SOMEGRASS"}) {
    // Ends the test here if a caption is missing, before front() is taken from an empty list.
    ASSERT_TRUE(shows(L[key])) << key;
    const Rect area = sight.pieceOf(*sight.withText(L[key]).front())->area;
    middles.push_back(area.x + area.width / 2);
  }
  EXPECT_TRUE(middles[0] < middles[1] && middles[1] < 512 && 512 < middles[2]);

  jumpTo(32'000);
  game.passSeconds(0.5);
  EXPECT_FALSE(shows(L["INTRO_ITSTIME"]));
  // The captions are gone, but the intro is over only when the player says that the film has
  // finished.
  EXPECT_EQ(timesDone, 0);
  player->status(VideoContext::PLAYBACK_DID_FINISH, "");
  game.passFrames(5);
  EXPECT_EQ(timesDone, 1);
}

TEST_F(IntroTest, ItWaitsInAPauseAndEndsOnceAtATap) {
  installPlayer(true);
  GameSettings::IntroVideoFilename = "videos/old.flv";
  start();
  // The setting names an .flv file, and the player is asked for the .mp4 of the same name.
  EXPECT_EQ(player->calls.back().arguments.front().text(), "videos/old.mp4");
  EXPECT_FALSE(VortVideo::playVideo("videos/other.mp4"));
  // The pause lasts as long as this handle holds it. Meanwhile the position is not even asked for,
  // so the same jump has to be made again after the release.
  auto pause = KestrinTarvo::Singleton->pause("test");
  jumpTo(1000);
  EXPECT_EQ(timesCalled("PauseVideo"), 1);
  EXPECT_EQ(timesCalled("GetCurrentPosition"), 0);
  pause.release();
  jumpTo(1000);
  EXPECT_TRUE(shows(L["INTRO_LIFEWASGOOD"]));

  game.tap({100, 100});
  EXPECT_FALSE(shows(L["INTRO_LIFEWASGOOD"]));
  // A finish that arrives after the tap has already ended the intro must not report the end a
  // second time.
  player->status(VideoContext::PLAYBACK_DID_FINISH, "");
  game.passFrames(5);
  EXPECT_EQ(timesCalled("StopVideo"), 1);
  EXPECT_EQ(timesDone, 1);
}

TEST_F(IntroTest, WithoutAPlayerOrAFilmTheGameGoesOn) {
  // No player is installed yet. The count of ends then runs on through the three parts of this
  // test.
  start();
  game.passFrames(10);
  EXPECT_EQ(timesDone, 1);

  installPlayer(false);
  start();
  game.passFrames(10);
  EXPECT_EQ(timesDone, 2);

  player->answers["PlayVideo"] = [](const ValueList&) { return Value(true); };
  start();
  game.passFrames(10);
  // A status that says nothing about the end leaves the film playing.
  player->status("BUFFERING", "");
  EXPECT_TRUE(VortVideo::isVideoPlaying());
  player->status(VideoContext::PLAYBACK_NOT_AVAILABLE, "");
  game.passFrames(5);
  EXPECT_EQ(timesDone, 3);
}

}  // namespace
