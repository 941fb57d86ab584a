/*
 * Checks how Music hands over between a course's own track, the game loop, the title and
 * interludes. The fixture gives the silent sound device made-up track lengths, and wait moves
 * clock, timers and sound together. Tests then compare what has started, and from which position,
 * with what they expect at that second. Music and Settings are static, so both are put back after
 * each test.
 */
#include "game/kit/assets/Music.h"

#include <gmock/gmock.h>

#include "framework/Console.h"
#include "game/core/settings/Settings.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/core/Timer.h"
#include "platform/sound/SilentSound.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MusicTest : public testing::Test {
 protected:
  void SetUp() override {
    captureDebugOutput([](std::string_view) {});
    Platform::the().clock = clock;
    Platform::the().timers = timers;
    Platform::the().sound = sound;
    // Lengths in milliseconds. The loop comes in 2 seconds before the course's track ends, so with
    // 62 seconds here it is due at 60.
    sound->lengthsMs = {{"title_loop", 90000}, {"gameplay_loop", 64000}, {"course", 62000}};
    Settings::MusicVolume = 0.5;
    Music::init();
    Music::setGameMusic(sound->streamed("course"));
  }
  void TearDown() override {
    // Resets Music while its sound device still exists; the platform's services are dropped
    // further down.
    Music::init();
    Settings::MusicVolume = 1;
    Settings::Mute = false;
    Platform::the() = Platform();
    captureDebugOutput({});
  }

  void wait(double seconds) {
    for (double ms = seconds * 1000; ms > 0; ms -= StepMs) {
      // Time moves first, then the timers that are due, then the sounds, which may end in this
      // step.
      clock->advance(StepMs);
      timers->run();
      sound->run();
    }
  }
  // What has started since the last call, with the second at which it began.
  std::vector<std::string> started() {
    // The number is the position inside the track, not the time of the test: "course 50" is a
    // track taken up again at its 50th second.
    std::vector<std::string> names;
    for (; _told < sound->plays.size(); ++_told) {
      const auto& play = sound->plays[_told];
      names.push_back(play.sound + " " + std::to_string(std::lround(play.startMs / 1000)));
    }
    return names;
  }

  static constexpr double StepMs = 20;
  std::shared_ptr<SteppedClock> clock = std::make_shared<SteppedClock>();
  std::shared_ptr<Timers> timers = std::make_shared<Timers>(clock);
  std::shared_ptr<SilentSound> sound = std::make_shared<SilentSound>(clock);

 private:
  // Index of the first play that started hasn't reported yet, so each call lists just what is new.
  std::size_t _told = 0;
};

TEST_F(MusicTest, TheLoopTakesOverBeforeTheCoursesTrackEnds) {
  Music::play(Music::Game);
  wait(59.9);
  EXPECT_THAT(started(), ElementsAre("course 0"));
  wait(0.2);
  EXPECT_THAT(started(), ElementsAre("gameplay_loop 0"));
  // Track and loop overlap for the last 2 seconds.
  EXPECT_EQ(sound->playingCount(), 2);
  wait(64);
  EXPECT_THAT(started(), ElementsAre("gameplay_loop 0"));  // the track has ended, the loop goes round
  Music::stopGameLoop();
  wait(70);
  EXPECT_THAT(started(), IsEmpty());
  EXPECT_EQ(sound->playingCount(), 0);
}

TEST_F(MusicTest, APauseKeepsThePlaceOfTrackAndLoop) {
  Music::play(Music::Game);
  wait(50);
  Music::pause();
  // Pauses are counted. After two of them the first unpause leaves all silent, and the second
  // brings the track back.
  Music::pause();
  wait(60);
  Music::unpause();
  wait(1);
  EXPECT_EQ(sound->playingCount(), 0);
  Music::unpause();
  EXPECT_THAT(started(), ElementsAre("course 0", "course 50"));
  // 50 seconds had been played before the pause, and 9.9 more make 59.9. The minute of silence
  // doesn't count, so the loop isn't due yet.
  wait(9.9);
  EXPECT_THAT(started(), IsEmpty());
  wait(1.1);  // 1 s into the overlap
  EXPECT_THAT(started(), ElementsAre("gameplay_loop 0"));
  Music::pause();
  wait(5);
  Music::unpause();
  // Both are taken up where they stopped: the track at 61 and the loop, which began at 60, at 1.
  EXPECT_THAT(started(), ElementsAre("course 61", "gameplay_loop 1"));
}

TEST_F(MusicTest, TrackAndLoopWaitForAnInterlude) {
  sound->lengthsMs["chase"] = 50000;
  const auto chase = sound->packaged("chase");
  Music::play(Music::Game);
  wait(10);
  Music::playInterlude(chase);
  // The second call changes nothing: one start is reported and one sound plays.
  Music::playInterlude(chase);
  wait(5);
  EXPECT_THAT(started(), ElementsAre("course 0", "chase 0"));
  EXPECT_EQ(sound->playingCount(), 1);
  Music::breakInterlude();
  // After a broken interlude the course's track stays silent, and a pause with its unpause must
  // not wake it.
  Music::pause();
  Music::unpause();
  wait(3);
  EXPECT_EQ(sound->playingCount(), 0);
  Music::playInterlude(chase);
  wait(10);
  Music::pause();
  wait(3);
  Music::unpause();
  // The interlude went on at 5 and, after the pause, at 15. Its last 35 seconds end here, and the
  // track returns at 10, where it was interrupted.
  wait(35.1);
  EXPECT_THAT(started(), ElementsAre("chase 5", "chase 15", "course 10"));
  // The track is at 10.1 and comes to 59.9, just short of the handover.
  wait(49.8);
  EXPECT_THAT(started(), IsEmpty());
  wait(0.2);
  EXPECT_THAT(started(), ElementsAre("gameplay_loop 0"));

  Music::playInterlude(chase);  // the hole ends meanwhile
  wait(3);
  Music::stop();
  Music::stopGameLoop();
  // The interlude would have ended within this minute, which must not bring the stopped music
  // back.
  wait(60);
  EXPECT_EQ(sound->playingCount(), 0);
}

TEST_F(MusicTest, WhereEffectsAreSilentTheMusicGoesOn) {
  Settings::EffectsVolume = 0;
  Music::play(Music::Title);
  // An interlude counts as an effect. With effects silent it isn't started, and the title isn't
  // interrupted for it.
  Music::playInterlude(sound->packaged("chase"));
  wait(1);
  EXPECT_THAT(started(), ElementsAre("title_loop 0"));
  EXPECT_EQ(sound->playingCount(), 1);
  // Put back here, since TearDown leaves this setting alone.
  Settings::EffectsVolume = 1;
}

TEST_F(MusicTest, TheTitleRepeatsAndIsNotRestarted) {
  Music::play(Music::Title);
  wait(10);
  Music::play(Music::Title);
  EXPECT_THAT(started(), ElementsAre("title_loop 0"));
  // 91 seconds in all, past the end of the 90-second title, which goes round without a new start.
  wait(81);
  EXPECT_THAT(started(), ElementsAre("title_loop 0"));
  Music::play(Music::Score);  // means silence
  wait(100);
  EXPECT_EQ(sound->playingCount(), 0);
  EXPECT_THAT(started(), IsEmpty());
}

TEST_F(MusicTest, ABrokenTrackOrABusyDeviceDoesNotKeepTheLoopAway) {
  sound->run();  // the track is loaded
  sound->refusing = true;
  // The device refuses the track, so no start is recorded. The loop must still come at 60 seconds,
  // as if the track were playing.
  Music::play(Music::Game);
  sound->refusing = false;
  wait(59.9);
  EXPECT_THAT(started(), IsEmpty());
  wait(0.2);
  EXPECT_THAT(started(), ElementsAre("gameplay_loop 0"));
}

TEST_F(MusicTest, WithoutACoursesTrackTheLoopPlaysInEveryHole) {
  // A length of 0 makes the track unusable, so the loop comes at once. Three rounds show that this
  // still holds after the first failure.
  sound->lengthsMs["missing"] = 0;
  Music::setGameMusic(sound->streamed("missing"));
  for (const char* hole : {"first", "second", "third"}) {
    Music::play(Music::Game);
    wait(0.1);
    EXPECT_TRUE(Music::isGameLoopPlaying()) << hole;
    Music::stop();
    Music::stopGameLoop();
  }
}

TEST_F(MusicTest, VolumeFollowsThePlayerAndTheBackground) {
  Music::play(Music::Title);
  EXPECT_THAT(sound->volumes(), ElementsAre(0.5));
  // Changes what is playing without touching the setting, which stays at 0.5.
  Music::volumeChanged(0.8);  // while the slider is dragged
  EXPECT_THAT(sound->volumes(), ElementsAre(0.8));
  Music::setBackground(true);
  // In the background or when muted a loop still starts, but at volume 0.
  Music::playGameLoop();
  EXPECT_EQ(sound->plays.back().volume, 0);
  Music::setBackground(false);
  Settings::Mute = true;
  Music::playGameLoop();
  EXPECT_EQ(sound->plays.back().volume, 0);
}

}  // namespace
