#include "platform/sound/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <memory>
#include <string>

namespace {

struct Reading {
  const Bytes& file;
  sf_count_t position = 0;
};

sf_count_t fileLength(void* reading) {
  return static_cast<sf_count_t>(static_cast<Reading*>(reading)->file.size());
}

sf_count_t seekTo(sf_count_t offset, int origin, void* user) {
  auto& reading = *static_cast<Reading*>(user);
  const sf_count_t base = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? reading.position : fileLength(user);
  return reading.position = std::clamp<sf_count_t>(base + offset, 0, fileLength(user));
}

sf_count_t readNext(void* target, sf_count_t count, void* user) {
  auto& reading = *static_cast<Reading*>(user);
  count = std::clamp<sf_count_t>(count, 0, fileLength(user) - reading.position);
  std::copy_n(reading.file.begin() + reading.position, count, static_cast<std::uint8_t*>(target));
  reading.position += count;
  return count;
}

sf_count_t refuseToWrite(const void*, sf_count_t, void*) {
  return 0;
}
sf_count_t tellPosition(void* user) {
  return static_cast<Reading*>(user)->position;
}

// An open sound file that is one of ours.
class SoundReader {
 public:
  explicit SoundReader(const Bytes& file) : _reading{file} {
    SF_VIRTUAL_IO access = {fileLength, seekTo, readNext, refuseToWrite, tellPosition};
    _file.reset(sf_open_virtual(&access, SFM_READ, &_facts, &_reading));
    const double longest = LongestSoundSeconds * _facts.samplerate;
    const bool usable = _facts.channels >= 1 && _facts.channels <= 2 && _facts.samplerate > 0 &&
                        _facts.frames > 0 && static_cast<double>(_facts.frames) <= longest;
    if (!usable) _file.reset();
  }

  bool isOpen() const { return _file != nullptr; }
  const SF_INFO& facts() const { return _facts; }

  std::vector<std::int16_t> read() {
    sf_command(_file.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
    std::vector<std::int16_t> samples(static_cast<std::size_t>(_facts.frames * _facts.channels));
    const sf_count_t frames = sf_readf_short(_file.get(), samples.data(), _facts.frames);
    samples.resize(static_cast<std::size_t>(std::max<sf_count_t>(frames, 0) * _facts.channels));
    return samples;
  }

 private:
  struct Close {
    void operator()(SNDFILE* file) const { sf_close(file); }
  };
  Reading _reading;
  SF_INFO _facts{};
  std::unique_ptr<SNDFILE, Close> _file;
};

}  // namespace

std::optional<Bytes> readPackagedSound(const Files& files, std::string_view name) {
  for (const std::string_view ending : SoundFileEndings) {
    const std::string file = "sounds/" + std::string(name) + std::string(ending);
    if (files.exists(Files::Root::Package, file)) return files.read(Files::Root::Package, file);
  }
  return std::nullopt;
}

std::optional<double> soundLengthMs(const Bytes& file) {
  const SoundReader reader(file);
  if (!reader.isOpen()) return std::nullopt;
  return 1000.0 * static_cast<double>(reader.facts().frames) / reader.facts().samplerate;
}

std::optional<SoundSamples> decodeSound(const Bytes& file) {
  SoundReader reader(file);
  if (!reader.isOpen()) return std::nullopt;
  SoundSamples sound{reader.facts().samplerate, reader.read()};
  if (sound.stereo.empty()) return std::nullopt;
  if (reader.facts().channels == 2) return sound;

  std::vector<std::int16_t> doubled;
  doubled.reserve(sound.stereo.size() * 2);
  for (const std::int16_t sample : sound.stereo) doubled.insert(doubled.end(), {sample, sample});
  sound.stereo = std::move(doubled);
  return sound;
}
