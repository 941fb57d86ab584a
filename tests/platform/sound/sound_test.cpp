/*
 * Feeds small synthetic WAV files through the sound classes and checks the levels, end events and
 * timing that come out. The bytes from wave() go into in-memory files, and the mixer tests pull
 * frames by hand, so sound time moves as frames are asked for and not with the wall clock. Loading
 * is done by work->run() and end events arrive in sound->run(), so tests call them in that order
 * and attach listeners before. The Speakers tests run in real time against a pretend device, and
 * the last test steps a clock by hand.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "platform/core/BackgroundWork.h"
#include "platform/core/Clock.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/ByteArray.h"
#include "platform/data/MemoryFiles.h"
#include "platform/sound/MixedSound.h"
#include "platform/sound/SilentSound.h"
#include "platform/sound/SoundOutput.h"
#include "platform/sound/Speakers.h"

namespace {

constexpr int Rate = Voice::MixRate;
constexpr int TenthOfSecond = Rate / 10;

// A WAV file of one channel that holds each level for a tenth of a second.
std::string wave(const std::vector<std::int16_t>& levels) {
  Bytes bytes;
  ByteWriter writer(bytes, ByteOrder::LittleEndian);
  // Two bytes a sample: two levels give 2 * TenthOfSecond * 2 bytes.
  const auto dataBytes = static_cast<std::uint32_t>(levels.size()) * TenthOfSecond * 2;
  writer.text("RIFF");
  // The RIFF size leaves out its own eight-byte header: 4 for WAVE, 24 for the format chunk and 8
  // for the data header make 36.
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

// Shared by the mixing and the silent tests. The fields build on each other in order: files needs
// work, and both addresses need files. Nothing is stored under the missing address, so a test can
// add that file later.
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

struct MixedSoundTest : SoundTest {
  std::shared_ptr<MixedSound> sound = std::make_shared<MixedSound>(files, work);

  // The left side of what is heard next, in the units of the files.
  std::vector<float> mix(int frames) {
    std::vector<float> stereo(static_cast<std::size_t>(frames) * 2), left;
    sound->mix(stereo);
    // Every second value is the left side. Multiplying by 32768, a power of two, brings back the
    // 16-bit level without rounding, which lets tests compare samples exactly.
    for (std::size_t i = 0; i < stereo.size(); i += 2) left.push_back(stereo[i] * 32768);
    return left;
  }
  // The level in the middle of each tenth of a second to come.
  std::vector<int> levels(int tenths) {
    std::vector<int> levels;
    // Each round uses up a tenth of a second of sound. The middle sample is far from the edges,
    // where a level changes or a fade may run.
    for (; tenths > 0; --tenths) levels.push_back(static_cast<int>(mix(TenthOfSecond)[TenthOfSecond / 2]));
    return levels;
  }
};

// The largest jump between neighbours within one buffer; a jump from one mix() call to the next
// doesn't show here.
float widestStep(const std::vector<float>& samples) {
  float widest = 0;
  for (std::size_t i = 1; i < samples.size(); ++i)
    widest = std::max(widest, std::abs(samples[i] - samples[i - 1]));
  return widest;
}

TEST_F(MixedSoundTest, PlaysRepeatsVolumesAndPitchesExactly) {
  const auto steps = sound->packaged("steps");
  ASSERT_TRUE(steps);
  EXPECT_EQ(steps->lengthMs(), 200);
  // The second argument counts repeats after the first pass, so 2 means three passes. From 100 ms
  // the first pass holds just 4000, doubled to 8000; the second gives 2000 and 8000.
  const auto loud = steps->play(100, 2, 2);  // only the first pass uses the start position
  ASSERT_TRUE(loud);
  int ends = 0;
  loud->addEventListener("soundComplete", [&] { ++ends; });
  EXPECT_EQ(levels(3), (std::vector<int>{8000, 2000, 8000}));
  EXPECT_NEAR(loud->positionMs(), 0, 1);  // of the third pass
  loud->setVolume(0.5);
  // The third pass is under way: 1000 * 0.5 is 500, then 4000 * 0.5 is 2000, then silence.
  EXPECT_EQ(levels(1), std::vector<int>{500});
  sound->run();
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(levels(2), (std::vector<int>{2000, 0}));
  // The second run() shows that the end is told once and not again.
  sound->run();
  sound->run();
  EXPECT_EQ(ends, 1);

  steps->play(0, 0, 1, 0.5);  // an octave lower: half as fast
  EXPECT_EQ(levels(5), (std::vector<int>{1000, 1000, 4000, 4000, 0}));
}

// A quicker sound skips frames, also around its end.
TEST_F(MixedSoundTest, EndsAtAnyPitch) {
  const auto steps = sound->packaged("steps");
  int plays = 0, ends = 0;
  for (; plays < 60; ++plays) {
    // Sixty pitches from 1 to 1.059 put the last step past the end at different fractions of a
    // frame. The result is used without a check, so the count must stay within the channel limit.
    // The handle is dropped each round, yet the sound must play on and tell its end.
    const auto channel = steps->play(0, 0, 0.01, 1 + plays * 0.001);
    channel->addEventListener("soundComplete", [&] { ++ends; });
  }
  // 300 ms outlasts the 200 ms sound at the slowest of these pitches.
  levels(3);
  sound->run();
  EXPECT_EQ(ends, plays);
}

TEST_F(MixedSoundTest, PassesJoinWithoutAGap) {
  const auto source = sound->streamed(track);
  source->play(0, 3, 1);
  work->run();
  // Three repeats make four passes of 100 ms. Exact equality from the very first sample also rules
  // out a fade-in for a sound that starts at its beginning.
  for (const float sample : mix(4 * TenthOfSecond)) ASSERT_EQ(sample, 2000);
}

TEST_F(MixedSoundTest, NothingThatStopsOrComesInMidwayClicks) {
  const auto steps = sound->packaged("steps");
  // Starts inside the 4000 half, where an unfaded start would jump by 4000. Steps below 20 spread
  // that over more than 200 frames.
  const auto channel = steps->play(120);
  EXPECT_LT(widestStep(mix(1000)), 20);
  channel->setVolume(0.1);
  EXPECT_LT(widestStep(mix(1000)), 20);
  channel->setVolume(1);
  // A rise from 400 to 4000 in steps below 20 takes over 180 frames, so the stop below comes
  // during this ramp or just after it.
  EXPECT_LT(widestStep(mix(200)), 20);
  channel->stop();
  const auto stopped = mix(1000);
  EXPECT_LT(widestStep(stopped), 20);
  // The fade must begin at the level that was sounding, not at zero, and be over within 600
  // frames.
  EXPECT_GT(stopped[0], 100);
  EXPECT_EQ(stopped[600], 0);
}

TEST_F(MixedSoundTest, TooLoudAMixBendsInPlaceOfBreaking) {
  sound->packaged("steps")->play(0, 0, 6);
  const auto mixed = levels(2);
  // 1000 * 6 is quiet enough to pass unchanged. 4000 * 6 is 24000, which may lose less than 5%.
  EXPECT_EQ(mixed[0], 6000);
  EXPECT_GT(mixed[1], 24000 * 0.95);
  EXPECT_LT(mixed[1], 32768);
  // The first sound is over by now, so this one is alone: 4000 * 30 is 120000, far past full
  // scale, and must still come out at 32768 or less.
  sound->packaged("steps")->play(0, 0, 30);
  EXPECT_LT(levels(2)[1], 32769);
}

TEST_F(MixedSoundTest, AStreamedSoundMayBePlayedBeforeItHasLoaded) {
  const auto early = sound->streamed(track);
  int loaded = 0;
  early->addEventListener("loaded", [&] { ++loaded; });
  EXPECT_EQ(early->lengthMs(), 0);
  // Both are started before there is any data. If the stopped one woke up on loading, the level at
  // the end would be 4000 and not 2000.
  const auto channel = early->play(), stopped = early->play();
  stopped->stop();
  work->run();
  sound->run();
  EXPECT_EQ(early->lengthMs(), 100);
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(levels(1), std::vector<int>{2000});
}

// Whoever waits for its end, as the music does, goes on. It may have come since.
TEST_F(MixedSoundTest, AMissingSoundEndsAtOnceEachTime) {
  const auto absent = sound->streamed(missing);
  int loaded = 0, ends = 0;
  absent->addEventListener("loaded", [&] { ++loaded; });
  const auto play = [&] {
    // A missing file still gives a channel, and its end waits for run(), so a listener attached
    // after play() hears it.
    const auto channel = absent->play();
    ASSERT_TRUE(channel);
    channel->addEventListener("soundComplete", [&] { ++ends; });
    work->run();
    sound->run();
  };
  play();
  play();
  EXPECT_EQ(ends, 2);
  files->put(Files::Root::Storage, "sounds/missing.mp3", wave({3000}));
  EXPECT_EQ(loaded, 0);
  // A failed load isn't remembered: this play reads the address again and finds the file, so
  // "loaded" comes for the first time.
  play();
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(levels(1), std::vector<int>{3000});
}

TEST_F(MixedSoundTest, StopsAndRefuses) {
  EXPECT_FALSE(sound->packaged("broken"));
  // A name that climbs out of the sounds folder is refused, even though a track is stored in the
  // other root.
  EXPECT_FALSE(sound->packaged("../storage/sounds/track"));
  const auto steps = sound->packaged("steps");
  std::vector<std::shared_ptr<SoundChannel>> channels;
  int ends = 0;
  // Plays until null comes back, which is the answer once every channel is taken.
  while (const auto channel = steps->play(0, 0, 0.01)) {
    channel->addEventListener("soundComplete", [&] { ++ends; });
    channels.push_back(channel);
  }
  EXPECT_EQ(channels.size(), static_cast<std::size_t>(MixedSound::MaxChannels));
  levels(1);
  for (const auto& channel : channels) channel->stop();
  // Gives the fades time to finish. Stopping tells no end, and it frees the channels although the
  // vector still holds their handles.
  levels(1);
  EXPECT_NEAR(channels[0]->positionMs(), 100, 1);  // stays readable
  sound->run();
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(steps->play());
}

// Speakers in a room where a cable can be pulled.
struct Room {
  // Atomic because Speakers opens and plays on a thread of its own while the test sets and reads
  // these.
  std::atomic<bool> hasSpeakers = true, isSlow = false;
  std::atomic<int> played = 0, taken = 0;
  std::atomic<int> firstQueueMs = 0, queueMs = 0;

  std::unique_ptr<SoundOutput> open(std::chrono::milliseconds queue) {
    queueMs = static_cast<int>(queue.count());
    // Keeps the first length asked for; queueMs follows the latest.
    if (firstQueueMs == 0) firstQueueMs = queueMs.load();
    struct Output : SoundOutput {
      explicit Output(Room& room) : room(room) {}
      bool play(std::span<const float> stereo) override {
        // The span holds two values a frame, hence half a million: 2 * Rate values last 1,000,000
        // microseconds. Adding to a deadline, in place of sleeping for a length, keeps small
        // delays from piling up.
        due += std::chrono::microseconds(500'000 * stereo.size() / Rate);
        std::this_thread::sleep_until(due);
        room.played += static_cast<int>(stereo.size() / 2);
        // False reports that the device is gone.
        return room.hasSpeakers;
      }
      bool hasRunDry() override { return room.isSlow; }
      Room& room;
      std::chrono::steady_clock::time_point due = std::chrono::steady_clock::now();
    };
    return hasSpeakers ? std::make_unique<Output>(*this) : nullptr;
  }
};

TEST(Speakers, AreLookedForAgainAndMeanwhileTimePassesAllTheSame) {
  std::string log;
  captureDebugOutput([&](std::string_view line) { log += line; });
  // Declared before the speakers, which refer to it, so that it outlives them.
  Room room;
  Speakers speakers(
      Rate, [&](std::span<float> stereo) { room.taken += static_cast<int>(stereo.size() / 2); },
      [&](int, auto queued) { return room.open(queued); });
  // Frames taken as a share of what real time calls for: 1 means sound time keeps up with the
  // clock.
  const auto pass = [&](double seconds) {
    room.played = room.taken = 0;
    const auto start = std::chrono::steady_clock::now();
    std::chrono::duration<double> passed{};
    while (passed.count() < seconds) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      speakers.run();
      passed = std::chrono::steady_clock::now() - start;
    }
    return room.taken / (passed.count() * Rate);
  };
  EXPECT_NEAR(pass(0.5), 1, 0.3);
  EXPECT_GT(room.played, 0);
  EXPECT_EQ(log, "");
  room.hasSpeakers = false;
  EXPECT_NEAR(pass(0.5), 1, 0.3);
  // The whole log is compared, so the message may appear once, not at every failed attempt.
  EXPECT_EQ(log, "No sound device: the game is silent");
  room.hasSpeakers = true;
  // Leaves time for the next search to find the device; the result isn't checked.
  pass(2);
  EXPECT_NEAR(pass(0.5), 1, 0.3);
  EXPECT_GT(room.played, Rate / 4);
  // The capture refers to the local log, so it must end before the test does.
  captureDebugOutput(nullptr);
}

TEST(Speakers, GetALongerQueueOnAMachineThatCannotKeepUp) {
  Room room;
  Speakers speakers(
      Rate, [](std::span<float>) {}, [&](int, auto queued) { return room.open(queued); });
  const auto wait = [] { std::this_thread::sleep_for(std::chrono::milliseconds(400)); };
  wait();
  room.isSlow = true;
  wait();
  // Starts with a short queue; running dry must at least double it, without any call to run().
  EXPECT_LE(room.firstQueueMs, 25);
  EXPECT_GE(room.queueMs, 2 * room.firstQueueMs);
}

TEST(Speakers, ThatDoNotAnswerHoldUpNothing) {
  const auto start = std::chrono::steady_clock::now();
  {
    Speakers speakers(
        Rate, [](std::span<float>) {},
        [](int, auto) {
          // Captures nothing, since this thread may still sleep after the test has returned.
          std::this_thread::sleep_for(std::chrono::seconds(20));
          return nullptr;
        });
    // The block ends right after this, so the time measured includes the destructor, which must
    // not wait for the opening.
    speakers.run();
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST_F(SoundTest, SilenceKeepsTheTimeAndARecord) {
  const auto clock = std::make_shared<SteppedClock>();
  const auto sound = std::make_shared<SilentSound>(clock, files);
  EXPECT_FALSE(sound->packaged("broken"));
  int ends = 0;
  sound->streamed(missing)->play()->addEventListener("soundComplete", [&] { ++ends; });
  sound->run();
  // Reads the count and sets it back to zero for the next sound.
  EXPECT_EQ(std::exchange(ends, 0), 1);
  const auto channel = sound->packaged("steps")->play(50, 1, 0.8);
  channel->addEventListener("soundComplete", [&] { ++ends; });
  clock->advance(200);
  // The first pass runs from 50 to 200 and takes 150 ms, so 200 ms lands at 50 in the second. Both
  // passes last 350 ms, which the next advance reaches exactly.
  EXPECT_EQ(channel->positionMs(), 50);  // of the second pass
  sound->run();
  EXPECT_EQ(ends, 0);
  clock->advance(150);
  sound->run();
  sound->run();
  EXPECT_EQ(ends, 1);

  sound->refusing = true;
  EXPECT_FALSE(sound->packaged("steps")->play());
  // The missing sound and the steps were recorded; the refused play was not.
  ASSERT_EQ(sound->plays.size(), 2u);
  EXPECT_EQ(sound->plays[1].sound, "steps");
  EXPECT_EQ(sound->plays[1].startMs, 50);
}

}  // namespace
