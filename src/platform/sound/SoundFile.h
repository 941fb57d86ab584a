#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/data/Files.h"

// Sound files in memory, of every kind that libsndfile reads.

constexpr std::array<std::string_view, 4> SoundFileEndings = {".ogg", ".flac", ".wav", ".mp3"};
constexpr double LongestSoundSeconds = 900;  // longer files, and those of more than two channels, are refused

// The file of a packaged sound.
std::optional<Bytes> readPackagedSound(const Files& files, std::string_view name);

struct SoundSamples {
  int rate = 0;                      // per second
  std::vector<std::int16_t> stereo;  // left, right, left ...
  double lengthMs() const { return 1000.0 * static_cast<double>(stereo.size() / 2) / rate; }
};

// A sound that is decoded bit by bit, as it plays.
class SoundReader {
 public:
  virtual ~SoundReader() = default;
  SoundReader(const SoundReader&) = delete;
  SoundReader& operator=(const SoundReader&) = delete;

  // The next frames, left and right in turn, 1 being full scale. Gives how many: fewer than there is room for
  // only at the end.
  virtual int read(std::span<float> stereo) = 0;
  virtual void seek(std::int64_t frame) = 0;
  virtual void rewind() = 0;  // quicker than seeking the beginning

  double lengthMs() const { return 1000.0 * static_cast<double>(frames) / rate; }
  const int rate;  // frames per second
  const std::int64_t frames;

 protected:
  SoundReader(int rate, std::int64_t frames) : rate(rate), frames(frames) {}
};

// None for anything but a sound.
std::unique_ptr<SoundReader> openSound(std::shared_ptr<const Bytes> file);

std::optional<double> soundLengthMs(Bytes file);
std::optional<SoundSamples> decodeSound(Bytes file);  // whole
