#include <gtest/gtest.h>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"
#include "platform/sound/OpenAlSound.h"
#include "platform/sound/SilentSound.h"

namespace {

constexpr int Rate = OpenAlSound::MixRate;
constexpr int TenthOfSecond = Rate / 10;

// A WAV file of one channel that holds each level for a tenth of a second.
std::string wave(const std::vector<std::int16_t>& levels) {
  Bytes bytes;
  ByteWriter writer(bytes, ByteOrder::LittleEndian);
  const auto dataBytes = static_cast<std::uint32_t>(levels.size()) * TenthOfSecond * 2;
  writer.text("RIFF");
  writer.uint32(36 + dataBytes);
  writer.text("WAVEfmt ");
  writer.uint32(16);
  for (const int half : {1, 1}) writer.uint16(static_cast<std::uint16_t>(half));  // samples, one channel
  writer.uint32(Rate);
  writer.uint32(Rate * 2);
  writer.uint16(2);
  writer.uint16(16);
  writer.text("data");
  writer.uint32(dataBytes);
  for (const std::int16_t level : levels) {
    for (int i = 0; i < TenthOfSecond; ++i) writer.uint16(static_cast<std::uint16_t>(level));
  }
  return toText(bytes);
}

struct SoundTest : testing::Test {
  SoundTest() {
    files->put(Files::Root::Package, "sounds/steps.wav", wave({1000, 4000}));
    files->put(Files::Root::Package, "sounds/broken.ogg", "OggS and nothing more");
    files->put(Files::Root::Storage, "sounds/track.wav", wave({2000}));
  }

  std::shared_ptr<BackgroundWork> work = std::make_shared<BackgroundWork>();
  std::shared_ptr<MemoryFiles> files = std::make_shared<MemoryFiles>(work);
  const std::string track = files->url(Files::Root::Storage, "sounds/track.wav");
  const std::string missing = files->url(Files::Root::Storage, "sounds/missing.mp3");
};

struct OpenAlTest : SoundTest {
  std::shared_ptr<OpenAlSound> sound =
      std::make_shared<OpenAlSound>(files, work, OpenAlSound::Output::Memory);

  // The level in the middle of each tenth of a second to come, without the device's dither of 1.
  std::vector<int> levels(int tenths) {
    std::vector<int> levels;
    for (; tenths > 0; --tenths) levels.push_back((sound->mix(TenthOfSecond)[TenthOfSecond] + 5) / 10 * 10);
    return levels;
  }
};

TEST_F(OpenAlTest, PlaysRepeatsAndVolumesExactly) {
  const auto steps = sound->packaged("steps");
  ASSERT_TRUE(steps);
  EXPECT_EQ(steps->lengthMs(), 200);
  work->run();
  const auto loud = steps->play(100, 2, 2);  // only the first pass uses the start position
  ASSERT_TRUE(loud);
  int ends = 0;
  loud->addEventListener("soundComplete", [&] { ++ends; });
  EXPECT_EQ(levels(3), (std::vector<int>{8000, 2000, 8000}));
  EXPECT_NEAR(loud->positionMs(), 0, 20);  // of the third pass; the device may stand at its very beginning
  loud->setVolume(0.5);
  EXPECT_EQ(levels(1), std::vector<int>{500});
  sound->run();
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(levels(2), (std::vector<int>{2000, 0}));
  sound->run();
  sound->run();
  EXPECT_EQ(ends, 1);
}

TEST_F(OpenAlTest, PassesJoinWithoutAGap) {
  const auto source = sound->streamed(track);
  work->run();
  source->play(0, 3, 1);
  const auto mixed = sound->mix(4 * TenthOfSecond);
  constexpr int FadeIn = 1000;  // the device's own, against clicks
  for (std::size_t i = FadeIn; i < mixed.size(); ++i) ASSERT_NEAR(mixed[i], 2000, 1) << i;
}

TEST_F(OpenAlTest, AStreamedSoundMayBePlayedBeforeItHasLoaded) {
  const auto early = sound->streamed(track), absent = sound->streamed(missing);
  int loaded = 0, ends = 0;
  for (const auto& source : {early, absent}) source->addEventListener("loaded", [&] { ++loaded; });
  EXPECT_EQ(early->lengthMs(), 0);
  const auto channel = early->play(), silent = absent->play();
  silent->addEventListener("soundComplete", [&] { ++ends; });
  work->run();
  sound->run();
  EXPECT_EQ(early->lengthMs(), 100);
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(levels(1), std::vector<int>{2000});
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(absent->play());
}

TEST_F(OpenAlTest, StopsAndRefuses) {
  EXPECT_FALSE(sound->packaged("broken"));
  EXPECT_FALSE(sound->packaged("../storage/sounds/track"));
  const auto steps = sound->packaged("steps");
  work->run();
  std::vector<std::shared_ptr<SoundChannel>> channels;
  int ends = 0;
  while (const auto channel = steps->play(0, 0, 0.01)) {
    channel->addEventListener("soundComplete", [&] { ++ends; });
    channels.push_back(channel);
  }
  EXPECT_EQ(channels.size(), static_cast<std::size_t>(OpenAlSound::MaxChannels));
  levels(1);
  for (const auto& channel : channels) channel->stop();
  EXPECT_NEAR(channels[0]->positionMs(), 100, 20);
  EXPECT_EQ(levels(3).back(), 0);
  sound->run();
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(steps->play());
}

TEST_F(SoundTest, SilenceKeepsTheTimeAndARecord) {
  const auto clock = std::make_shared<SteppedClock>();
  const auto sound = std::make_shared<SilentSound>(clock, files);
  EXPECT_FALSE(sound->packaged("broken"));
  EXPECT_FALSE(sound->streamed(missing)->play());
  const auto channel = sound->packaged("steps")->play(50, 1, 0.8);
  int ends = 0;
  channel->addEventListener("soundComplete", [&] { ++ends; });
  clock->advance(200);
  EXPECT_EQ(channel->positionMs(), 50);  // of the second pass
  sound->run();
  EXPECT_EQ(ends, 0);
  clock->advance(150);
  sound->run();
  sound->run();
  EXPECT_EQ(ends, 1);

  sound->refusing = true;
  EXPECT_FALSE(sound->packaged("steps")->play());
  ASSERT_EQ(sound->plays.size(), 1u);
  EXPECT_EQ(sound->plays[0].sound, "steps");
  EXPECT_EQ(sound->plays[0].startMs, 50);
}

}  // namespace
