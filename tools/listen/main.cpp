// Judges a recording of what the speakers would play. `record`, beside this file, makes one.
//
//   listen RECORDING               loudness, peak, and the clicks where it falls silent; 1: there are some
//   listen --stops COUNT PACKAGE   plays a tune of the built content and stops it as often, to be recorded

#include <chrono>
#include <cstdio>
#include <exception>
#include <fstream>
#include <functional>
#include <iterator>
#include <stdexcept>
#include <string>
#include <thread>

#include "Stops.h"
#include "platform/core/BackgroundWork.h"
#include "platform/data/Files.h"
#include "platform/sound/Sound.h"
#include "synth/Measure.h"

namespace {

SoundSamples read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  auto sound = decodeSound(Bytes(std::istreambuf_iterator<char>(file), {}));
  if (!sound) throw std::runtime_error(path + " is no recording");
  return std::move(*sound);
}

synth::Measured measure(const SoundSamples& recording) {
  synth::Stereo stereo(recording.stereo.size() / 2);
  for (std::size_t i = 0; i < stereo.size(); ++i) {
    stereo.left[i] = recording.stereo[2 * i] / 32768.0;
    stereo.right[i] = recording.stereo[2 * i + 1] / 32768.0;
  }
  return synth::measure("recording", stereo, false);
}

int report(const std::string& path) {
  constexpr double Click = 10;  // dB
  const SoundSamples recording = read(path);
  const synth::Measured levels = measure(recording);
  std::printf("%.1f s, %.1f LUFS, loudest moment %.1f LUFS, peak %.1f dB\n", levels.seconds, levels.loudness,
              levels.loudestMoment, levels.truePeak);
  int clicks = 0;
  const auto stops = findStops(recording);
  for (const Stop& stop : stops) {
    if (stop.burst < Click) continue;
    std::printf("click at %.2f s: %.0f dB\n", stop.seconds, stop.burst);
    ++clicks;
  }
  std::printf("%d of %zu stops click\n", clicks, stops.size());
  return clicks > 0 ? 1 : 0;
}

void stopATune(int count, const std::string& package) {
  using std::chrono::milliseconds;
  const auto work = std::make_shared<BackgroundWork>(1);
  const auto sound = makeSound(makeFiles("", package, work), work);
  const auto tune = sound->packaged("title_loop");
  if (!tune) throw std::runtime_error("no tune in " + package);
  const auto pass = [&](int ms) {
    for (; ms > 0; ms -= 5) {
      std::this_thread::sleep_for(milliseconds(5));
      work->run();
      sound->run();
    }
  };
  pass(1000);
  for (int i = 0; i < count; ++i) {
    constexpr double Between = 1237;  // ms: every stop meets another place
    const auto channel = tune->play(i * Between);
    pass(300);
    channel->stop();
    pass(200);
  }
}

}  // namespace

int main(int count, char** arguments) try {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() == 3 && words[0] == "--stops") {
    stopATune(std::stoi(words[1]), words[2]);
    return 0;
  }
  if (words.size() == 1) return report(words[0]);
  std::fputs("listen RECORDING | listen --stops COUNT PACKAGE\n", stderr);
  return 2;
} catch (const std::exception& error) {
  std::fprintf(stderr, "listen: %s\n", error.what());
  return 2;
}
