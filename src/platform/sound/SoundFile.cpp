/*
 * Decodes sound files that are already in memory through libsndfile, which gets callbacks in place
 * of a file. openSound() opens and checks the bytes and gives a reader; soundLengthMs() and
 * decodeSound() are built on it, so all three refuse the same files. Callers get stereo whether
 * the file has one channel or two.
 */
#include "platform/sound/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

namespace {

// What libsndfile asks of a file.
struct FileInMemory {
  std::shared_ptr<const Bytes> bytes;
  sf_count_t position = 0;

  static sf_count_t length(void* file) {
    return static_cast<sf_count_t>(static_cast<FileInMemory*>(file)->bytes->size());
  }
  // Targets outside the file land on its nearest edge. This keeps `position` between 0 and the
  // length, on which the remainder in read() relies.
  static sf_count_t seek(sf_count_t offset, int origin, void* user) {
    auto& file = *static_cast<FileInMemory*>(user);
    const sf_count_t base = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? file.position : length(user);
    return file.position = std::clamp<sf_count_t>(base + offset, 0, length(user));
  }
  static sf_count_t read(void* target, sf_count_t count, void* user) {
    auto& file = *static_cast<FileInMemory*>(user);
    count = std::clamp<sf_count_t>(count, 0, length(user) - file.position);
    std::copy_n(file.bytes->begin() + file.position, count, static_cast<std::uint8_t*>(target));
    file.position += count;
    return count;
  }
  static sf_count_t write(const void*, sf_count_t, void*) { return 0; }
  static sf_count_t tell(void* file) { return static_cast<FileInMemory*>(file)->position; }
};

class FileReader : public SoundReader {
 public:
  struct Close {
    void operator()(SNDFILE* file) const { sf_close(file); }
  };
  using File = std::unique_ptr<SNDFILE, Close>;

  // libsndfile copies the table of callbacks but keeps the address of `source`, which therefore
  // has to stay in place and outlive the handle.
  static File open(FileInMemory& source, SF_INFO& facts) {
    SF_VIRTUAL_IO access = {FileInMemory::length, FileInMemory::seek, FileInMemory::read, FileInMemory::write,
                            FileInMemory::tell};
    source.position = 0;
    return File(sf_open_virtual(&access, SFM_READ, &facts, &source));
  }

  FileReader(std::unique_ptr<FileInMemory> source, File file, const SF_INFO& facts)
      : SoundReader(facts.samplerate, facts.frames),
        _channels(facts.channels),
        _source(std::move(source)),
        _file(std::move(file)) {}

  int read(std::span<float> stereo) override {
    const auto room = static_cast<sf_count_t>(stereo.size() / 2);
    const auto count = std::max<sf_count_t>(sf_readf_float(_file.get(), stereo.data(), room), 0);
    if (_channels == 1) {
      // Mono samples arrive packed at the front and are spread from the back, as a forward pass
      // would overwrite some before they are read. Of a, b, c, first c goes to 4 and 5, then b to
      // 2 and 3, then a to 0 and 1.
      for (auto i = static_cast<std::size_t>(count); i-- > 0;) stereo[2 * i] = stereo[2 * i + 1] = stereo[i];
    }
    return static_cast<int>(count);
  }

  void seek(std::int64_t frame) override { sf_seek(_file.get(), frame, SEEK_SET); }

  // A search through a FLAC file takes a hundred times as long as opening it.
  void rewind() override {
    SF_INFO facts{};
    // Both handles share one source, so the old one is closed before open() sets the position
    // back.
    _file.reset();
    _file = open(*_source, facts);
  }

 private:
  const int _channels;
  // Declared before `_file` and so destroyed after it, as the handle points to it.
  std::unique_ptr<FileInMemory> _source;
  File _file;
};

constexpr float FullScale = 32768;

}  // namespace

std::optional<Bytes> readPackagedSound(const Files& files, std::string_view name) {
  // The order of the endings decides: if a name has both an .ogg and a .wav, the .ogg is taken.
  for (const std::string_view ending : SoundFileEndings) {
    const std::string file = "sounds/" + std::string(name) + std::string(ending);
    if (files.exists(Files::Root::Package, file)) return files.read(Files::Root::Package, file);
  }
  return std::nullopt;
}

std::unique_ptr<SoundReader> openSound(std::shared_ptr<const Bytes> file) {
  auto source = std::make_unique<FileInMemory>(FileInMemory{std::move(file)});
  SF_INFO facts{};
  auto opened = FileReader::open(*source, facts);
  const double longest = LongestSoundSeconds * facts.samplerate;
  // read() counts on two floats of room per frame, so more channels would write past its end. At
  // 44100 frames per second the longest sound has 39690000 frames.
  const bool usable = opened && facts.channels >= 1 && facts.channels <= 2 && facts.samplerate > 0 &&
                      facts.frames > 0 && static_cast<double>(facts.frames) <= longest;
  return usable ? std::make_unique<FileReader>(std::move(source), std::move(opened), facts) : nullptr;
}

std::optional<double> soundLengthMs(Bytes file) {
  const auto reader = openSound(std::make_shared<const Bytes>(std::move(file)));
  return reader ? std::optional(reader->lengthMs()) : std::nullopt;
}

std::optional<SoundSamples> decodeSound(Bytes file) {
  const auto reader = openSound(std::make_shared<const Bytes>(std::move(file)));
  if (!reader) return std::nullopt;
  std::vector<float> read(static_cast<std::size_t>(reader->frames) * 2);
  // The file may give fewer frames than it announces; the rest is cut off and doesn't count
  // towards the length.
  read.resize(2 * static_cast<std::size_t>(reader->read(read)));
  if (read.empty()) return std::nullopt;
  SoundSamples sound{reader->rate, std::vector<std::int16_t>(read.size())};
  std::transform(read.begin(), read.end(), sound.stereo.begin(), [](float sample) {
    // 0.5 becomes 16384; 1 would become 32768, one more than fits, and is held at 32767.
    return static_cast<std::int16_t>(std::clamp(std::lround(sample * FullScale), -32768L, 32767L));
  });
  return sound;
}
