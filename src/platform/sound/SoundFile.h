#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/data/Files.h"

// Sound files in memory, of every kind that libsndfile reads.

constexpr std::array<std::string_view, 4> SoundFileEndings = {".ogg", ".flac", ".wav", ".mp3"};
constexpr double LongestSoundSeconds = 900;  // longer files, and those of more than two channels, are refused

// The file of a packaged sound.
std::optional<Bytes> readPackagedSound(const Files& files, std::string_view name);

// Read from the head of the file; none for anything but a sound.
std::optional<double> soundLengthMs(const Bytes& file);

struct SoundSamples {
  int rate = 0;                      // per second
  std::vector<std::int16_t> stereo;  // left, right, left ...
  double lengthMs() const { return 1000.0 * static_cast<double>(stereo.size() / 2) / rate; }
};
std::optional<SoundSamples> decodeSound(const Bytes& file);
