#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <span>
#include <vector>

#include "platform/sound/SoundFile.h"

// One sound on its way to the speakers. It begins, ends and changes its volume without a click.
//
// The game may ask and change it while another thread mixes.
class Voice {
 public:
  static constexpr int MixRate = 44100;

  struct Options {
    double startMs = 0;  // of the first pass
    int passes = 1;      // joined without a gap
    double volume = 1;
    double pitch = 1;  // 2: an octave higher, and twice as fast
  };
  Voice(std::unique_ptr<SoundReader> sound, const Options& options);

  void setVolume(double volume) { _volume = static_cast<float>(volume); }
  void stop() { _stopped = true; }
  double lengthMs() const { return _sound->lengthMs(); }
  double positionMs() const { return _positionMs; }
  bool isOver() const { return _isOver; }  // played to its end, or silent after `stop`

  // Adds the next frames at `MixRate`, left and right in turn.
  void mixInto(std::span<float> stereo);

 private:
  using Frame = std::array<float, 2>;

  float nextVolume();
  void advance();
  Frame readFrame();
  bool readChunk();

  const std::unique_ptr<SoundReader> _sound;
  const double _step;  // frames of the sound for one of the mix
  int _passesLeft;

  std::atomic<float> _volume;
  std::atomic<bool> _stopped = false;
  std::atomic<bool> _isOver = false;
  std::atomic<double> _positionMs;

  // The volume glides to a new value.
  float _heardVolume, _from, _to;
  int _glided;

  // Of these four frames what is heard lies between the second and the third.
  std::array<Frame, 4> _around{};
  double _between = 0;

  std::vector<float> _chunk;
  std::size_t _chunkRead = 0;
  std::int64_t _frame = 0;  // the next to be read of this pass
  int _silentFrames = 0;    // read after the last pass
};
