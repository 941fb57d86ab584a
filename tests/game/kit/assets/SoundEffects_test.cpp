/*
 * Plays effects into a sound device that only records them, and checks which sound, pitch and
 * volume come out for a given streak, draw pile and volume setting. The fixture installs that
 * device before the effects are initialised, then empties the record, so that a test sees only its
 * own plays. Tests steer the choice through the hole, the premium items and the static settings.
 */
#include "game/kit/assets/SoundEffects.h"
#include "game/core/settings/ScoringSettings.h"

#include <gmock/gmock.h>

#include <cmath>
#include <set>

#include "framework/TimeMan.h"
#include "game/StateTest.h"
#include "game/core/player/PremiumItems.h"
#include "platform/core/Random.h"
#include "platform/display/Display.h"
#include "platform/sound/SilentSound.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class SoundEffectsTest : public StateTest {
 protected:
  void SetUp() override {
    StateTest::SetUp();
    Platform::the().sound = sound;
    SoundEffects::init();
    sound->plays.clear();
    hole = GameLinks::Hole{.id = 1, .drawPileCount = 5};
    unlockStreakMeter(1);
  }
  void TearDown() override {
    Settings::EffectsVolume = 1;
    StateTest::TearDown();
  }

  // Hole 1 is being played, so 1 unlocks the meter and 4 leaves it locked.
  void unlockStreakMeter(int atHole) {
    PremiumItems::Item item;
    item.set_item_id(PremiumItems::ITEMID_GREATSHOT);
    item.set_min_holeid(atHole);
    PremiumItems::setPremiumItems({item});
  }

  // Gives the last sound, or an empty name for silence, and empties the record so that the next
  // call cannot see an old play.
  std::string played() {
    const std::string name = sound->plays.empty() ? "" : sound->plays.back().sound;
    sound->plays.clear();
    return name;
  }

  std::shared_ptr<SilentSound> sound = std::make_shared<SilentSound>(clock);
};

TEST_F(SoundEffectsTest, AStreakClimbsALadderAndEveryFullMeterHasAVoice) {
  // Meters fill at 14, 28 and 42. The first ladder runs from 15 - 8 = 7 to 27 - 8 = 19; the full
  // hit at 28 takes no rung, so 29 gives 29 - 9 = 20, and from 21 on the ladder stays at its top.
  const std::vector<std::pair<int, std::string>> steps = {
      {1, ""},          {13, ""},         {15, "streak7"},  {27, "streak19"},
      {29, "streak20"}, {30, "streak21"}, {31, "streak21"}, {55, "streak21"}};
  for (const auto& [streak, file] : steps) {
    SoundEffects::playCardHit(streak);
    EXPECT_EQ(played(), file) << streak;
  }

  // He says something else each time, and nothing of what he said at the last full meter.
  const auto voices = [&](int streak) {
    std::set<std::string> lines;
    for (int i = 0; i < 100; ++i) {
      SoundEffects::playCardHit(streak);
      const std::string line = played();
      EXPECT_THAT(line, StartsWith("Bramwick_")) << streak;
      lines.insert(line);
    }
    EXPECT_GE(lines.size(), 3u) << streak;
    return lines;
  };
  std::set<std::string> all;
  std::size_t count = 0;
  for (const int streak : {14, 28, 42}) {
    const auto lines = voices(streak);
    count += lines.size();
    all.insert(lines.begin(), lines.end());
  }
  // The sum equals the size of the union only if no line belongs to two meters.
  EXPECT_EQ(all.size(), count);
  // The fourth full meter starts the cycle of lines again. Equal sets need every line heard both
  // times, hence the 100 hits.
  EXPECT_EQ(voices(56), voices(14));

  GameSettings::GreatShotCount = {5, 6};  // full at 5, 11, 17 ...
  for (const auto& [streak, file] : {std::pair{4, ""}, {6, "streak7"}, {10, "streak11"}, {12, "streak12"}}) {
    SoundEffects::playCardHit(streak);
    EXPECT_EQ(played(), file) << streak;
  }
  voices(17);
}

TEST_F(SoundEffectsTest, WithoutTheStreakMeterCardsSoundPlain) {
  unlockStreakMeter(4);
  SoundEffects::playCardHit(14);
  EXPECT_THAT(played(), StartsWith("playcard"));
  unlockStreakMeter(1);
  hole.reset();
  SoundEffects::playCardHit(14);
  EXPECT_THAT(played(), StartsWith("playcard"));
}

TEST_F(SoundEffectsTest, DrawingTellsWhenFewCardsAreLeft) {
  SoundEffects::playCardDrawSound();
  EXPECT_EQ(played(), "powerup_click_reverse");
  hole->drawPileCount = 4;
  SoundEffects::playCardDrawSound();
  EXPECT_EQ(played(), "card_turn_5_cards");
  hole.reset();
  SoundEffects::playCardDrawSound();
  EXPECT_EQ(played(), "");
}

TEST_F(SoundEffectsTest, CardsAndButtonsNeverSoundQuiteAlikeAndTheLadderIsInTune) {
  const auto deals = std::make_shared<ScriptedRandom>(std::vector<double>{0.5});
  Platform::the().random = deals;
  // A semitone is a factor of 2^(1/12), so pitches must lie between about 0.972 and 1.029.
  const double halfSemitone = std::exp2(1 / 24.0);
  for (const char* id : {SoundEffects::Button, SoundEffects::PlayCard2, SoundEffects::CardFlip}) {
    std::set<double> pitches;
    for (int i = 0; i < 20; ++i) SoundEffects::play(id);
    for (const auto& play : sound->plays) pitches.insert(play.pitch);
    sound->plays.clear();
    EXPECT_EQ(pitches.size(), 20u) << id;
    EXPECT_GT(*pitches.begin(), 1 / halfSemitone);
    EXPECT_LT(*pitches.rbegin(), halfSemitone);
  }
  // The variation must not use up numbers of the game's own random source.
  EXPECT_EQ(deals->draws(), 0);
  for (int streak = 15; streak < 28; ++streak) SoundEffects::playCardHit(streak);
  for (const auto& play : sound->plays) EXPECT_EQ(play.pitch, 1) << play.sound;
}

TEST_F(SoundEffectsTest, SilentNamesAreToldUnlessNothingIsHeard) {
  Settings::EffectsVolume = 0.4;
  EXPECT_NE(SoundEffects::play(SoundEffects::Cheer, 2), nullptr);
  EXPECT_EQ(sound->plays.back().volume, 0.8);
  EXPECT_EQ(SoundEffects::play(SoundEffects::ScreenCleared), nullptr);
  EXPECT_THAT(log, ElementsAre("Unknown sound effect: cleared"));
  log.clear();
  // At volume 0 even an unknown name is not logged.
  Settings::EffectsVolume = 0;
  EXPECT_EQ(SoundEffects::play(SoundEffects::ScreenCleared), nullptr);
  EXPECT_EQ(SoundEffects::play(SoundEffects::Cheer), nullptr);
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(SoundEffectsTest, AFadeEndsInSilenceAndWaitsInAPause) {
  Display display(1024, 768, clock);
  TimeMan::init(display);
  const auto frames = [&](int count) {
    for (; count > 0; --count) {
      clock->advance(20);
      TimeMan::frameUpdate();
      sound->run();
    }
  };
  // Far longer than the frames below, so that the fade brings the silence and not the end of the
  // sound.
  sound->lengthsMs["fire_loop"] = 4000;
  SoundEffects::init();
  frames(60);  // a silent sound of the start
  const auto fire = SoundEffects::play(SoundEffects::Fire, 0.8, 255);
  SoundEffects::fadeOut(fire, 0.5);
  frames(10);
  // 200 of 500 ms are over: 0.8 * (1 - 0.4) = 0.48.
  EXPECT_NEAR(fire->volume(), 0.48, 0.01);
  TimeMan::pause();
  frames(10);
  TimeMan::clearAllListeners();  // the hole ends meanwhile
  TimeMan::unpause();
  EXPECT_NEAR(fire->volume(), 0.48, 0.01);
  // 300 ms are left, which is 15 frames, and one to spare.
  frames(16);
  EXPECT_EQ(sound->playingCount(), 0);
  TimeMan::init(display);
}

}  // namespace
