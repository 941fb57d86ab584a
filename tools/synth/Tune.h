// Reads a score as a teacher would: what one would hum, how it moves against the bass, and which other
// tune it resembles.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "synth/Score.h"

namespace synth {

class Tune {
 public:
  explicit Tune(const Score& score);

  // Seconds of bars whose tune has not been heard before in the piece.
  double freshSeconds() const { return _freshSeconds; }
  // The part of this tune's figures of six notes that the other tune has too, 0 to 1. They may stand on
  // another tone or go at another speed.
  double likenessTo(const Tune& other) const;

  // What a teacher would mark, one sentence each: parallel fifths and octaves with the bass, bars in which
  // nothing is sung, strangers to the chord that stay, parts that rub, and notes above the score's "ceiling".
  // `score` is the one that the tune was read from.
  std::vector<std::string> marks(const Score& score) const;

 private:
  struct Sung {
    double beat, beats;
    int height;  // semitones
    int step;    // of the scale
  };
  using Figure = std::array<int, 5>;  // the steps between six notes

  static std::vector<Sung> sung(const std::vector<Score::Note>& notes);
  std::string place(double beat) const;
  void markParallels(std::vector<std::string>& marks) const;
  void markSilence(std::vector<std::string>& marks) const;
  void markStrangers(const Score& score, std::vector<std::string>& marks) const;
  void markRubs(const Score& score, std::vector<std::string>& marks) const;
  std::vector<Figure> figures() const;

  std::vector<Sung> _notes, _bass;
  double _beatsPerBar;
  double _seconds;
  std::size_t _bars;
  double _freshSeconds = 0;
};

}  // namespace synth
