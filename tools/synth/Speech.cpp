/*
 * Turns syllables written as text into moments: points in time with pitch, voice, breath and the
 * shape of the mouth. Each syllable, such as "ma0.3@0>2!", is cut into letters, seconds, bends of
 * pitch and a mark for loud, then shared out among its letters. The time, pitch and mouth reached
 * so far are kept in the object and carry over to the next syllable, so the syllables must be
 * spoken in order.
 */
#include "synth/Speech.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace synth {

namespace {

// Voice and breath are scaled by the syllable's force when the letter is spoken.
struct Letter {
  std::optional<Speech::Mouth> mouth;  // none: that of the next letter
  double seconds;                      // 0: a vowel, which lasts as long as there is time
  double voice;
  double breath;
};

// "_" has no seconds and so stretches like a vowel, but without voice or breath: a pause. "h" has
// no mouth and breathes through that of the letter after it.
const std::map<char, Letter> Letters = {
    {'a', {{{780, 1250, 2600}}, 0, 1, 0}},       {'e', {{{560, 1850, 2600}}, 0, 1, 0}},
    {'i', {{{300, 2350, 3100}}, 0, 1, 0}},       {'o', {{{480, 850, 2500}}, 0, 1, 0}},
    {'u', {{{330, 760, 2400}}, 0, 1, 0}},        {'y', {{{480, 1400, 2450}}, 0, 1, 0}},
    {'x', {{{680, 1700, 2500}}, 0, 1, 0}},       {'_', {std::nullopt, 0, 0, 0}},
    {'m', {{{240, 1000, 2300}}, 0.07, 0.5, 0}},  {'n', {{{260, 1500, 2500}}, 0.06, 0.5, 0}},
    {'w', {{{310, 650, 2300}}, 0.06, 0.7, 0}},   {'j', {{{280, 2250, 3000}}, 0.05, 0.7, 0}},
    {'r', {{{420, 1200, 1650}}, 0.06, 0.6, 0}},  {'l', {{{360, 1250, 2700}}, 0.05, 0.6, 0}},
    {'b', {{{260, 800, 2300}}, 0.05, 0.08, 0}},  {'d', {{{260, 1700, 2600}}, 0.04, 0.08, 0}},
    {'g', {{{260, 1900, 2300}}, 0.05, 0.08, 0}}, {'h', {std::nullopt, 0.06, 0.03, 0.14}},
    {'f', {{{400, 1400, 2600}}, 0.08, 0, 0.2}},  {'s', {{{320, 1800, 2700}}, 0.08, 0, 0.25}},
};

const Letter& letterOf(char name) {
  const auto found = Letters.find(name);
  if (found == Letters.end()) throw std::runtime_error(std::string("nobody can say '") + name + "'");
  return found->second;
}

// The place along a line through `values`, with x from 0 to 1.
double along(const std::vector<double>& values, double x) {
  // Stretched over the gaps between the values: 0, 4, 2 at x = 0.75 gives 1.5, halfway from 4 to
  // 2, so 3. The minimum keeps x = 1 in the last gap. A single value holds throughout; there must
  // be at least one.
  x *= values.size() - 1;
  const std::size_t from = std::min<std::size_t>(x, values.size() < 2 ? 0 : values.size() - 2);
  const std::size_t to = std::min(from + 1, values.size() - 1);
  return values[from] + (values[to] - values[from]) * (x - from);
}

std::vector<double> bendsFrom(const std::string& text) {
  std::vector<double> bends;
  std::istringstream parts(text);
  for (std::string part; std::getline(parts, part, '>');) bends.push_back(std::strtod(part.c_str(), nullptr));
  return bends;
}

}  // namespace

// The mouth of "y" serves until a letter brings its own, as when the text starts with a pause.
Speech::Speech(const std::string& text) : _mouth(*letterOf('y').mouth) {
  std::istringstream syllables(text);
  for (std::string syllable; syllables >> syllable;) {
    // Taken off first, as it stands behind the time and the bends.
    const bool loud = syllable.back() == '!';
    if (loud) syllable.pop_back();
    const std::size_t time = syllable.find_first_of(".0123456789");
    const std::size_t bend = syllable.find('@');
    if (time == 0 || time == std::string::npos) {
      throw std::runtime_error("the syllable '" + syllable + "' lacks its letters or its time");
    }
    // Reading stops by itself at the "@". Without one the pitch stays where the last moment left
    // it.
    const double seconds = std::strtod(syllable.c_str() + time, nullptr);
    const std::vector<double> bends =
        bend == std::string::npos ? std::vector<double>{_semitones} : bendsFrom(syllable.substr(bend + 1));
    speak(syllable.substr(0, time), seconds, bends, loud ? 1 : 0.7);
  }
  // A silent moment at the very end closes the sound, with pitch and mouth held.
  _moments.push_back({_seconds, _semitones, 0, 0, _mouth});
}

void Speech::speak(const std::string& letters, double seconds, const std::vector<double>& bends,
                   double force) {
  double consonantSeconds = 0;
  int vowels = 0;
  for (const char name : letters) {
    const Letter& letter = letterOf(name);
    consonantSeconds += letter.seconds;
    if (letter.seconds == 0) ++vowels;
  }
  // Without a vowel the last consonant is held.
  const std::size_t held = vowels == 0 ? letters.size() - 1 : letters.size();
  // In "mm0.4" the second m is held: its 0.07 s leave the consonants' sum, and it gets the
  // remaining 0.33 s as a vowel would.
  if (vowels == 0) {
    consonantSeconds -= letterOf(letters.back()).seconds;
    vowels = 1;
  }
  // Consonants may fill at most 55 hundredths of the syllable. In "sna0.2" they want 0.14 s and
  // get 0.11, which leaves 0.09 for the vowel. The lengths thus add up to the time written.
  const double pace = consonantSeconds > 0 ? std::min(1.0, seconds * 0.55 / consonantSeconds) : 1;
  const double vowelSeconds = (seconds - pace * consonantSeconds) / vowels;

  double passed = 0;
  for (std::size_t i = 0; i < letters.size(); ++i) {
    const Letter& letter = letterOf(letters[i]);
    // Looks from the letter itself to the syllable's end. If no letter there has a mouth, the last
    // one stays.
    for (std::size_t next = i; next < letters.size(); ++next) {
      if (!letterOf(letters[next]).mouth) continue;
      _mouth = *letterOf(letters[next]).mouth;
      break;
    }
    const double length = letter.seconds == 0 || i == held ? vowelSeconds : letter.seconds * pace;
    // The three points keep clear of the letter's edges, so moments of neighbouring letters don't
    // fall together. The pitch follows the whole syllable and not the letter: one vowel with bends
    // 0>2 ends its last moment at 1.7, where a next syllable without bends goes on.
    for (const double part : {0.15, 0.5, 0.85}) {
      const double at = passed + length * part;
      _semitones = along(bends, at / seconds);
      _moments.push_back({_seconds + at, _semitones, letter.voice * force, letter.breath * force, _mouth});
    }
    passed += length;
  }
  // Moved on only now, since the moments above count from the syllable's start.
  _seconds += seconds;
}

}  // namespace synth
