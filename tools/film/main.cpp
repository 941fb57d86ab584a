// film SCREENPLAY.json SOUNDS OUT.mp4
//     Shoots the scenes of a screenplay with the pictures beside it, and mixes their sound from the files in
//     the folder SOUNDS. art/film/README.md explains screenplays.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <vector>

#include "film/Mp4Writer.h"
#include "film/Studio.h"
#include "film/Track.h"
#include "platform/data/Json.h"
#include "platform/sound/SoundFile.h"

namespace {

// Index into a mix where the samples of the two channels alternate. The cast cuts to a whole pair
// before doubling, so the index is even and the channels can't swap.
std::size_t placeInMix(double seconds) {
  return 2 * static_cast<std::size_t>(seconds * Mp4Writer::SampleRate);
}

SoundSamples readSound(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  auto sound = decodeSound(Bytes(std::istreambuf_iterator<char>(file), {}));
  // Nothing here converts rates, and a sound of another rate would play too fast or too slow, so
  // it is refused.
  if (!sound || sound->rate != Mp4Writer::SampleRate) throw std::runtime_error(path + " is no sound of ours");
  return std::move(*sound);
}

// Adds one cue to the mix at each of its times, which count from the start of its scene. A sound
// may run on into later scenes, but what passes the end of the mix is dropped.
void mixIn(std::vector<float>& mix, const Json& cue, const std::string& folder, double sceneStart) {
  constexpr double FullScale = 32768;
  const SoundSamples sound = readSound(folder + "/" + cue.at("file").get<std::string>());
  const Track volume(cue.value("volume", Json(1)));
  for (const double at : cue.at("at")) {
    const std::size_t start = placeInMix(sceneStart + at);
    for (std::size_t i = 0; i < sound.stereo.size() && start + i < mix.size(); ++i) {
      // i / 2 is a whole division, which gives both channels of a pair the same volume. The volume
      // track counts from the start of the sound and begins anew at each playing.
      const double seconds = static_cast<double>(i / 2) / sound.rate;
      // Brings samples to the range from -1 to 1: 16384 becomes 0.5.
      mix[start + i] += static_cast<float>(volume.at(seconds) * sound.stereo[i] / FullScale);
    }
  }
}

std::vector<float> mixSound(const Json& scenes, const std::string& folder) {
  double length = 0, start = 0;
  // The whole length is needed first, because the mix is sized once and mixIn() never makes it
  // longer.
  for (const Json& scene : scenes) length += scene.at("seconds").get<double>();
  std::vector<float> mix(placeInMix(length));
  for (const Json& scene : scenes) {
    for (const Json& cue : scene.value("sounds", Json::array())) mixIn(mix, cue, folder, start);
    start += scene.at("seconds").get<double>();
  }
  // tanh leaves quiet samples nearly as they are, 0.1 becoming 0.0997, while a sum of 2 becomes
  // 0.96.
  for (float& sample : mix) sample = std::tanh(sample);  // peaks bend, and don't clip
  return mix;
}

void makeFilm(const std::filesystem::path& screenplayFile, const std::string& sounds,
              const std::string& out) {
  const Json screenplay = Json::parse(std::ifstream(screenplayFile));
  const int width = screenplay.at("width"), height = screenplay.at("height");
  const int rate = screenplay.at("framesPerSecond");
  Studio studio(screenplayFile.parent_path().string(), width, height);
  Mp4Writer writer(out, width, height, rate);
  writer.addSound(mixSound(screenplay.at("scenes"), sounds));
  int frame = 0;
  double start = 0;
  for (const Json& scene : screenplay.at("scenes")) {
    const double end = start + scene.at("seconds").get<double>();
    // frame counts through the whole film and isn't reset for a scene, so rounding can't add up
    // and pull pictures and sound apart. At 30 frames a second a first scene of 0.05 s gets frames
    // 0 and 1, and the next begins with frame 2, at 0.017 s of its own time. The max() catches a
    // tiny negative time from rounding.
    for (; frame < end * rate; ++frame)
      writer.addPicture(studio.shoot(scene, std::max(0.0, 1.0 * frame / rate - start)));
    start = end;
  }
  writer.finish();
}

}  // namespace

// Returns 2 for a wrong number of arguments and 1 when making the film throws.
int main(int count, char** values) {
  if (count != 4) {
    std::fputs("film SCREENPLAY.json SOUNDS OUT.mp4\n", stderr);
    return 2;
  }
  try {
    makeFilm(values[1], values[2], values[3]);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "film: %s\n", error.what());
    return 1;
  }
  return 0;
}
