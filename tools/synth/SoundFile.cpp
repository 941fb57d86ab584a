/*
 * Encodes a stereo sound with libsndfile and puts it in place under its final name. The work goes
 * to a file with ".part" added, and only a finished one is renamed, so an error on the way leaves
 * the final name as it was. Ogg files take one more step between encoding and renaming: their
 * pages are rewritten with a fixed stream number and new checksums. That step needs the encoder's
 * file closed, which happens when encode returns.
 */
#include "synth/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <vector>

namespace synth {

namespace {

using Bytes = std::vector<unsigned char>;

struct FormatFacts {
  const char* extension;
  int format;
  double compression;  // 0 largest, 1 smallest file
};

// The facts are static, so the reference stays good after the call. Flac loses nothing, so full
// compression costs it only time; the other two pay for smaller files with quality.
const FormatFacts& factsOf(Format format) {
  static const FormatFacts flac = {".flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1.0};
  static const FormatFacts ogg = {".ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.6};
  static const FormatFacts mp3 = {".mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 0.6};
  return format == Format::Flac ? flac : format == Format::Ogg ? ogg : mp3;
}

// 16 bit samples, in the upper half of 32: the library's MP3 writer garbles stereo that comes as 16.
std::vector<std::int32_t> interleaved(const Stereo& sound) {
  constexpr std::int32_t UpperHalf = 1 << 16;
  std::vector<std::int32_t> frames;
  frames.reserve(sound.size() * 2);
  for (std::size_t i = 0; i < sound.size(); ++i) {
    for (const double x : {sound.left[i], sound.right[i]}) {
      // Clamped first, as a louder sample wouldn't fit 16 bits. 0.5 becomes 16384 and then
      // 1073741824; the extremes, 32767 times 65536 either way, still fit 32 bits.
      frames.push_back(static_cast<std::int32_t>(std::nearbyint(std::clamp(x, -1.0, 1.0) * 32767)) *
                       UpperHalf);
    }
  }
  return frames;
}

void encode(const std::string& path, const Stereo& sound, const FormatFacts& facts) {
  SF_INFO info{};
  info.samplerate = SampleRate;
  info.channels = 2;
  info.format = facts.format;
  // The pointer closes the file on each way out, also after an error. Closing writes what the
  // encoder still holds, so the file is whole only once this function is left.
  const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open(path.c_str(), SFM_WRITE, &info), sf_close);
  // There is no handle to ask after a failed opening, so the library's general error is read.
  if (!file) throw std::runtime_error("can't write " + path + ": " + sf_strerror(nullptr));
  double compression = facts.compression;
  // Must come before the first samples, when the encoder is set up.
  sf_command(file.get(), SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);

  const std::vector<std::int32_t> frames = interleaved(sound);
  // The Vorbis encoder keeps a whole write on its stack.
  constexpr std::size_t FramesPerWrite = 4096;
  for (std::size_t at = 0; at < sound.size(); at += FramesPerWrite) {
    // The last write takes the rest: 10000 frames go as 4096, 4096 and 1808. Counts are in frames,
    // while the data pointer moves by two samples for each.
    const sf_count_t count = std::min(FramesPerWrite, sound.size() - at);
    if (sf_writef_int(file.get(), frames.data() + at * 2, count) != count) {
      throw std::runtime_error("can't write " + path + ": " + sf_strerror(file.get()));
    }
  }
}

std::uint32_t littleEndian(const unsigned char* bytes) {
  // The top byte is widened first, because shifted as an int it could reach the sign bit.
  return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<std::uint32_t>(bytes[3]) << 24;
}

void putLittleEndian(unsigned char* bytes, std::uint32_t value) {
  for (int i = 0; i < 4; ++i) bytes[i] = value >> (8 * i);
}

// Ogg's own form of CRC-32: it starts at zero, takes the highest bit first and inverts nothing at
// the end, so the usual zlib function gives other values.
std::uint32_t oggChecksum(const unsigned char* bytes, std::size_t size) {
  constexpr std::uint32_t Polynomial = 0x04c11db7;
  std::uint32_t sum = 0;
  for (std::size_t i = 0; i < size; ++i) {
    sum ^= static_cast<std::uint32_t>(bytes[i]) << 24;
    for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum & 0x80000000u ? Polynomial : 0);
  }
  return sum;
}

// The library numbers each Ogg stream by the clock. A fixed number in every page, with the page's
// checksum made anew, gives the same bytes in every build.
void numberOggStream(Bytes& file) {
  // All pages get the same number, which suits a file that holds a single stream.
  constexpr std::size_t HeaderSize = 27, SerialAt = 14, ChecksumAt = 22, SegmentCountAt = 26;
  constexpr std::uint32_t Serial = 1;
  for (std::size_t at = 0; at + HeaderSize <= file.size();) {
    unsigned char* page = file.data() + at;
    // The length is found in two steps: the header and its table first, then the segments that the
    // table lists. The table must be known to lie within the file before it is read. Two segments
    // of 255 and 10 bytes make 27 + 2 + 265 = 294.
    std::size_t size = HeaderSize + page[SegmentCountAt];
    if (littleEndian(page) != 0x5367674f || at + size > file.size()) throw std::runtime_error("no Ogg page");
    for (std::size_t i = HeaderSize; i < HeaderSize + page[SegmentCountAt]; ++i) size += page[i];
    if (at + size > file.size()) throw std::runtime_error("an Ogg page is cut off");
    putLittleEndian(page + SerialAt, Serial);
    // The checksum covers the whole page with its own field at zero, and the new stream number
    // must already be in.
    putLittleEndian(page + ChecksumAt, 0);
    putLittleEndian(page + ChecksumAt, oggChecksum(page, size));
    at += size;
  }
}

void fixOggFile(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  Bytes bytes((std::istreambuf_iterator<char>(in)), std::istreambuf_iterator<char>());
  in.close();
  numberOggStream(bytes);
  std::ofstream out(path, std::ios::binary);
  out.write(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // Flushed here because a full disk may show only now, and a failure in the destructor would go
  // unnoticed.
  if (!out.flush()) throw std::runtime_error("can't write " + path);
}

}  // namespace

std::string extensionOf(Format format) {
  return factsOf(format).extension;
}

void writeSound(const std::string& path, const Stereo& sound, Format format) {
  const std::string unfinished = path + ".part";
  encode(unfinished, sound, factsOf(format));
  if (format == Format::Ogg) fixOggFile(unfinished);
  // The unfinished file lies in the same folder, so this is a mere change of name, not a copy.
  std::filesystem::rename(unfinished, path);
}

}  // namespace synth
