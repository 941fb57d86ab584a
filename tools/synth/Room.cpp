#include "synth/Room.h"

#include <array>

namespace synth {

namespace {

constexpr double BrightHertz = 5200;  // above, the boards swallow
constexpr double ThinHertz = 180;     // no lows in the room
constexpr int EchoCount = 8;
constexpr std::array<std::size_t, EchoCount> EchoSamples = {601, 743, 877, 1031, 1193, 1373, 1559, 1787};

// A delay line that hands out what it took in `size` samples ago.
class Delay {
 public:
  explicit Delay(std::size_t size) : _line(size) {}

  double oldest() const { return _line[_at]; }
  void put(double x) {
    _line[_at] = x;
    if (++_at == _line.size()) _at = 0;
  }

 private:
  Samples _line;
  std::size_t _at = 0;
};

// Smears a knock without colouring it.
class Blur {
 public:
  explicit Blur(std::size_t size) : _delay(size) {}

  double next(double x) {
    const double old = _delay.oldest();
    x += 0.6 * old;
    _delay.put(x);
    return old - 0.6 * x;
  }

 private:
  Delay _delay;
};

// An echo between two walls: weaker and duller each time.
struct Echo {
  Delay delay;
  double back;
  double held = 0;
};

}  // namespace

// Eight echoes that feed each other.
Stereo echoesOf(Stereo sound, double seconds) {
  const double damp = exponential(-Turn * BrightHertz / SampleRate);
  const double thin = exponential(-Turn * ThinHertz / SampleRate);
  std::vector<Echo> echoes;
  for (const std::size_t size : EchoSamples) {
    echoes.push_back({Delay(size), power(10, -3.0 * size / SampleRate / seconds)});
  }
  Blur first(149), second(331);
  double low = 0;

  for (std::size_t i = 0; i < sound.size(); ++i) {
    double x = 0.5 * (sound.left[i] + sound.right[i]);
    low = x + thin * (low - x);
    x = second.next(first.next(x - low));
    const double side = 0.35 * (sound.left[i] - sound.right[i]);

    std::array<double, EchoCount> taps;
    double total = 0;
    for (int k = 0; k < EchoCount; ++k) total += taps[k] = echoes[k].delay.oldest();
    total *= 0.25;
    for (int k = 0; k < EchoCount; ++k) {
      const double v = (taps[k] - total) * echoes[k].back;
      echoes[k].held = v + damp * (echoes[k].held - v);
      echoes[k].delay.put(echoes[k].held + (k % 2 == 1 ? x + side : x - side));
    }
    sound.left[i] = 0.45 * (taps[0] - taps[2] + taps[4] - taps[6] + 0.5 * taps[1]);
    sound.right[i] = 0.45 * (taps[1] - taps[3] + taps[5] - taps[7] + 0.5 * taps[0]);
  }
  return sound;
}

}  // namespace synth
