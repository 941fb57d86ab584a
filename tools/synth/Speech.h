// Spells out what an animal mutters: "mhe.30@0>5!" is the letters m, h and e in 0.3 s, rising five
// semitones from the speaker's own pitch, and loud. Consonants are short, vowels share what is left.
#pragma once

#include <array>
#include <string>
#include <vector>

namespace synth {

class Speech {
 public:
  using Mouth = std::array<double, 3>;  // the resonances in Hz

  struct Moment {
    double second;
    double semitones;
    double voice;
    double breath;
    Mouth mouth;
  };

  // Throws std::runtime_error for what can't be spelled.
  explicit Speech(const std::string& text);

  double seconds() const { return _seconds; }
  const std::vector<Moment>& moments() const { return _moments; }

 private:
  void speak(const std::string& letters, double seconds, const std::vector<double>& bends, double force);

  std::vector<Moment> _moments;
  double _seconds = 0;
  // What the last syllable left behind.
  double _semitones = 0;
  Mouth _mouth;
};

}  // namespace synth
