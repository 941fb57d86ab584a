/*
 * Checks a sound synthesiser, from rendered samples up to whole scores. One deliberately varied
 * sound, rendered afresh in each of the first three tests, is hashed, written to files and read
 * back, and measured against a table of itself. The other three tests build small scores from text
 * and look at the notes, times and marks that come out. The tests share nothing but the two
 * helpers, so none relies on another having run.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <cstdint>
#include <filesystem>
#include <memory>

#include "synth/Effect.h"
#include "synth/Measure.h"
#include "synth/Score.h"
#include "synth/SoundFile.h"
#include "synth/Tune.h"

namespace {

using namespace synth;

// One layer of every kind, with most of what may shape it.
Stereo richSound() {
  const Instruments instruments(Json::parse(R"({
    "uke": {"is": "string", "ring": 1.5, "damp": 0.05, "body": [[340, 3, -3]]},
    "ram": {"is": "voice", "pitch": 128, "growl": 0.18, "air": 0.04, "high": 260}})"));
  const Json recipe = Json::parse(R"({"level": -20, "room": -12, "layers": [
    {"on": "uke", "notes": "G4 D4 B4", "step": 0.01, "length": 0.5},
    {"on": "ram", "at": 0.1, "say": "mhe.30@0>5!"},
    {"is": "tone", "pitch": ["D5", 0.2, "G5"], "harmonics": [1, 0.5], "vibrato": [5, 0.3, 0.1],
     "shake": [20, 1], "fm": [2, 1.5], "air": 0.2, "env": [0, 0.02, 1, 0.4, 0], "drive": 4},
    {"is": "bar", "pitch": "B5", "modes": [[1, 0, 0.3], [2.7, -9, 0.1]], "run": [4, 0.1, 0.05]},
    {"is": "noise", "band": [900, 0.2, 2600], "env": [0, 0.01, 1, 0.2, 0], "flutter": [9, 0.5],
     "tremble": [6, 0.5], "scatter": [5, 0, 0.4], "vary": {"gain": 3, "pitch": 2, "pan": 0.5}}]})");
  return renderEffect("rich", recipe, instruments);
}

Samples readLeft(const std::string& path) {
  SF_INFO info{};
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open(path.c_str(), SFM_READ, &info), sf_close);
  if (!file) return {};
  Samples frames(info.frames * info.channels);
  // sf_readf_double tells how many frames it really read; cutting the buffer to that makes a short
  // file show as a wrong length, not as silence at the end.
  frames.resize(sf_readf_double(file.get(), frames.data(), info.frames) * info.channels);
  Samples left;
  for (std::size_t i = 0; i < frames.size(); i += info.channels) left.push_back(frames[i]);
  return left;
}

TEST(Synth, MakesTheSameSamplesOnEveryMachine) {
  std::uint32_t digest = 2166136261u;
  const Stereo sound = richSound();
  for (const Samples* channel : {&sound.left, &sound.right}) {
    for (const double x : *channel) {
      // Each sample is rounded to a 16-bit step first, so differences far below one step seldom
      // reach the digest. XOR before the multiplication makes the order of the samples count, and
      // the unsigned product wraps at 32 bits by definition.
      digest = (digest ^ static_cast<std::uint32_t>(std::lrint(x * 32767))) * 16777619u;
    }
  }
  EXPECT_EQ(digest, 3737821694u)
      << "Right only after a change of the synth itself; then every sound has changed.";
}

// A loop or a course track must last to the sample, and start without a gap, in every format.
TEST(Synth, FilesHoldTheWholeSoundInPlace) {
  const Stereo sound = richSound();
  const struct {
    Format format;
    // As a share of energy, 0.05 lets the error have about 22 % of the sound's RMS level, since
    // the square root of 0.05 is 0.22; 1e-6 allows 0.1 %.
    double largestError;  // part of the sound's energy
  } cases[] = {{Format::Flac, 1e-6}, {Format::Ogg, 0.05}, {Format::Mp3, 0.05}};
  for (const auto& [format, largestError] : cases) {
    const std::string path = testing::TempDir() + "synth_test" + extensionOf(format);
    writeSound(path, sound, format);
    const Samples read = readLeft(path);
    std::filesystem::remove(path);
    // Stops the test on a wrong length, since the loop below takes its bound from the file and
    // indexes the original with it.
    ASSERT_EQ(read.size(), sound.size()) << path;
    double energy = 0, error = 0;
    for (std::size_t i = 0; i < read.size(); ++i) {
      energy += sound.left[i] * sound.left[i];
      error += (read[i] - sound.left[i]) * (read[i] - sound.left[i]);
    }
    EXPECT_LT(error / energy, largestError) << path;
  }
}

TEST(Synth, MeasurementsTellWhatCanBeHeard) {
  const Stereo sound = richSound();
  // The yardstick goes through its text form and back, so the table must keep enough digits for an
  // unchanged sound to compare without a complaint.
  const std::vector<Measured> yardstick = readTable(tableOf({measure("rich", sound, false)}));
  EXPECT_TRUE(compare({measure("rich", sound, false)}, yardstick).empty());

  Stereo loud = sound, late = sound, clicking = sound;
  loud.add(sound, 0.3);
  late.left.resize(sound.size() * 1.2);
  late.right.resize(sound.size() * 1.2);
  clicking.left.back() = 0.1;
  for (const Stereo& changed : {loud, late, clicking}) {
    EXPECT_FALSE(compare({measure("rich", changed, false)}, yardstick).empty());
  }
  EXPECT_FALSE(compare({measure("new", sound, false)}, yardstick).empty());
}

TEST(Synth, ScoresKeepTimeAndRefuseWhatCannotBePlayed) {
  const std::string head =
      "tempo 120\nswing 0.6\nform A A\npart bass strum=0.1\nchord G = G4 D4 B4\nsection A\n";
  const Score score(head + "harmony | G | G |\nbass f | D3 - . G3! | u . |\n");
  // Two sections of two bars with four beats make 16 beats of half a second. Swing 0.6 puts the
  // half beat at 0.6 of its beat, so beat 1.5 falls at 1.6 times 0.5, or 0.8 seconds.
  EXPECT_DOUBLE_EQ(score.seconds(), 8);
  EXPECT_DOUBLE_EQ(score.secondAt(1.5), 0.8);
  const std::vector<Score::Note> notes = score.notesOf(score.parts().front());
  ASSERT_EQ(notes.size(), 6u);
  EXPECT_DOUBLE_EQ(notes[0].beats, 2);
  EXPECT_DOUBLE_EQ(notes[1].force, 4);
  EXPECT_EQ(notes[2].pitches, (std::vector<std::string>{"B4", "D4", "G4"}));
  EXPECT_DOUBLE_EQ(notes[3].beat, 8);

  for (const char* line : {"drum | x |", "bass | % |", "bass | D3 | |", "bass loud | D3 |",
                           "part bass volume=3", "section B like=C"}) {
    EXPECT_THROW(Score(head + line), std::runtime_error) << line;
  }
}

TEST(Synth, SectionsShareWhatTheyHaveInCommon) {
  const Score score(
      "form A B\nslows 1 2\npart whistle\npart uke octave=-1\nchord G = G4 D4 B4\n"
      "section A tune=whistle\nharmony | G |\nwhistle p-f | D5 - E5,F#5 G5 |\nuke | 1 2 3 d |\n"
      "section B like=A\nwhistle | B4 |\n");
  const std::vector<Score::Note> tune = score.tune();
  ASSERT_EQ(tune.size(), 5u);
  EXPECT_DOUBLE_EQ(tune[2].beat, 2.5);
  EXPECT_DOUBLE_EQ(tune[2].beats, 0.5);
  EXPECT_EQ(tune[4].pitches.front(), "B4");
  const std::vector<Score::Note> uke = score.notesOf(score.parts()[1]);
  // Section B has no uke row of its own and takes A's, so 4 notes become 8. Note 5 is the second
  // of B's bar: tone 2 of the chord G4 D4 B4 is D4, and octave=-1 makes it D3.
  ASSERT_EQ(uke.size(), 8u);
  EXPECT_EQ(uke[5].pitches.front(), "D3");
  EXPECT_DOUBLE_EQ(score.seconds(), 2 + 2 * 1.5);
}

TEST(Synth, ATeacherMarksWhatTheEarWouldMiss) {
  const std::string head =
      "form A\nceiling E5\npart whistle\npart bass\nsection A tune=whistle\nharmony | G | ... |\n";
  const auto marksOf = [&](const std::string& rows) {
    const Score score(head + rows);
    return Tune(score).marks(score).size();
  };
  EXPECT_EQ(marksOf("whistle | D5 B4 C5 D5 |\nbass | G2 - A2 G2 |\n"), 0u);
  EXPECT_EQ(marksOf("whistle | D5 E5 - - |\nbass | G2 A2 - - |\n"), 1u);              // fifths
  EXPECT_EQ(marksOf("whistle | . | D5 B4 C5 D5 |\nbass | G2 | G2 - A2 G2 |\n"), 1u);  // silence
  EXPECT_EQ(marksOf("whistle | D5 B4 G5 D5 |\nbass | G2 |\n"), 1u);                   // too high

  const auto tuneOf = [&](const std::string& bars) { return Tune(Score(head + "whistle | " + bars)); };
  const Tune tune = tuneOf("G4 A4 D5 B4 | C5 A4 F#4 D4 |");
  // The same tune three scale steps higher and at half the speed. C5 becomes F#5, not F5, so
  // likeness goes by steps of the scale and not by semitones.
  EXPECT_EQ(tune.likenessTo(tuneOf("C5 - D5 - | G5 - E5 - | F#5 - D5 - | B4 - G4 - |")), 1);
  EXPECT_EQ(tune.likenessTo(tuneOf("D5 B4 G4 D4 | G4 G4 B4 D5 |")), 0);
}

}  // namespace
