#include "platform/sound/Voice.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int GlideFrames = 512;  // 12 ms: too slow for a click, too fast to be heard as a fade
constexpr std::size_t ChunkFrames = 512;

// A curve through the four values, at a point from the second (0) to the third (1).
float curve(float a, float b, float c, float d, float t) {
  const float slopeB = (c - a) / 2, slopeC = (d - b) / 2;
  return b + t * (slopeB + t * (3 * (c - b) - 2 * slopeB - slopeC + t * (2 * (b - c) + slopeB + slopeC)));
}

}  // namespace

Voice::Voice(std::unique_ptr<SoundReader> sound, const Options& options)
    : _sound(std::move(sound)),
      _step(_sound->rate * options.pitch / MixRate),
      _passesLeft(options.passes),
      _volume(static_cast<float>(options.volume)),
      _positionMs(std::clamp(options.startMs, 0.0, _sound->lengthMs())) {
  // A sound's own beginning is made to be heard at once; in its middle it has to come in softly.
  const bool isFromMiddle = _positionMs > 0;
  _to = _volume;
  _from = _heardVolume = isFromMiddle ? 0 : _to;
  _glided = isFromMiddle ? 0 : GlideFrames;

  if (isFromMiddle) {
    _frame = std::min(std::llround(_positionMs / 1000 * _sound->rate), _sound->frames - 1LL);
    _sound->seek(_frame);
  }
  for (std::size_t i = 1; i < _around.size(); ++i) _around[i] = readFrame();
}

void Voice::mixInto(std::span<float> stereo) {
  for (std::size_t i = 0; i + 1 < stereo.size() && !_isOver; i += 2) {
    const float volume = nextVolume();
    for (std::size_t side = 0; side < 2; ++side) {
      const auto& [a, b, c, d] = _around;
      stereo[i + side] += volume * curve(a[side], b[side], c[side], d[side], static_cast<float>(_between));
    }
    for (_between += _step; _between >= 1; --_between) advance();
    const bool hasEnded = _silentFrames >= static_cast<int>(_around.size()) - 1;
    if (hasEnded || (_stopped && _to == 0 && _glided == GlideFrames)) _isOver = true;
  }
  const double frame = std::min(static_cast<double>(_frame), static_cast<double>(_sound->frames));
  _positionMs = 1000 * frame / _sound->rate;
}

float Voice::nextVolume() {
  const float wanted = _stopped ? 0 : _volume.load();
  if (wanted != _to) {
    _from = _heardVolume;
    _to = wanted;
    _glided = 0;
  }
  if (_glided == GlideFrames) return _to;
  const float part = static_cast<float>(++_glided) / GlideFrames;
  return _heardVolume = _from + (_to - _from) * part * part * (3 - 2 * part);
}

void Voice::advance() {
  std::rotate(_around.begin(), _around.begin() + 1, _around.end());
  _around.back() = readFrame();
}

Voice::Frame Voice::readFrame() {
  if (_chunkRead == _chunk.size() && !readChunk()) {
    ++_silentFrames;
    return {};
  }
  const Frame frame = {_chunk[_chunkRead], _chunk[_chunkRead + 1]};
  _chunkRead += 2;
  ++_frame;
  return frame;
}

// Goes back to the beginning as long as passes are left.
bool Voice::readChunk() {
  const auto read = [this] {
    _chunk.resize(ChunkFrames * 2);
    _chunk.resize(static_cast<std::size_t>(_sound->read(_chunk)) * 2);
    _chunkRead = 0;
    return !_chunk.empty();
  };
  if (_passesLeft == 0) return false;
  if (read()) return true;
  if (--_passesLeft == 0) return false;
  _sound->rewind();
  _frame = 0;
  return read();
}
