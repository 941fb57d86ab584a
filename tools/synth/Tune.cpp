/*
 * Turns the parts of a score into lists of notes with a height in semitones and a step of the
 * scale, then searches these for things worth telling. The constructor keeps the tune and the
 * bass; the marks for strangers and rubs read the parts again from the score. Heights serve where
 * an interval must be exact, steps where only the shape of a line counts. Beats are compared with
 * a small tolerance, since sums of fractions may miss each other slightly.
 */
#include "synth/Tune.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <set>

#include "synth/Maths.h"

namespace synth {

namespace {

constexpr double SameTime = 1e-6;  // beats

int heightOf(const std::string& note) {
  // Semitones from A at 440 Hz: 880 Hz gives 12, 220 Hz gives -12.
  return std::lround(12 * logarithm(hertzOf(note) / 440) / logarithm(2));
}

// On the white keys, so that a tune stays itself in another mode.
int stepOf(const std::string& note) {
  constexpr int StepsFromC[] = {5, 6, 0, 1, 2, 3, 4};
  // Only the letter and the last digit count, and what stands between them is skipped. C4 is 28
  // and B3 is 27, right below it.
  return StepsFromC[note.front() - 'A'] + 7 * (note.back() - '0');
}

int sign(double x) {
  return x > SameTime ? 1 : x < -SameTime ? -1 : 0;
}

}  // namespace

Tune::Tune(const Score& score)
    : _notes(sung(score.tune())),
      _beatsPerBar(score.beatsPerBar()),
      _seconds(score.seconds()),
      _bars(score.bars()) {
  for (const Score::Part& part : score.parts()) {
    if (part.name == "bass") _bass = sung(score.notesOf(part));
  }

  std::set<std::string> heard;
  std::vector<std::string> bars(_bars);
  for (const Sung& note : _notes) {
    // The tolerance lifts a beat that rounding left just short of a bar line into the bar it
    // begins.
    const std::size_t bar = note.beat / _beatsPerBar + SameTime;
    char text[40];
    std::snprintf(text, sizeof text, "%d@%.2f ", note.height, note.beat - bar * _beatsPerBar);
    bars[bar] += text;
  }
  for (const std::string& bar : bars) {
    // Bars are the same when their notes have equal heights and starts; lengths are not compared.
    // A bar in which no note starts adds nothing, and all bars are taken as equally long.
    if (!bar.empty() && heard.insert(bar).second) _freshSeconds += _seconds / _bars;
  }
}

std::vector<Tune::Sung> Tune::sung(const std::vector<Score::Note>& notes) {
  std::vector<Sung> result;
  for (const Score::Note& note : notes) {
    const std::string& pitch = note.pitches.front();
    // Of a chord only the first pitch is kept. An "x" must go, as stepOf needs a letter from A to
    // G for its table.
    if (pitch != "x") result.push_back({note.beat, note.beats, heightOf(pitch), stepOf(pitch)});
  }
  return result;
}

std::string Tune::place(double beat) const {
  char text[60];
  const int bar = beat / _beatsPerBar + SameTime;
  std::snprintf(text, sizeof text, "bar %d, beat %g", bar + 1, beat - bar * _beatsPerBar + 1);
  return text;
}

std::vector<Tune::Figure> Tune::figures() const {
  std::vector<Figure> figures;
  for (std::size_t i = 0; i + Figure().size() < _notes.size(); ++i) {
    Figure figure;
    for (std::size_t k = 0; k < figure.size(); ++k) figure[k] = _notes[i + k + 1].step - _notes[i + k].step;
    figures.push_back(figure);
  }
  return figures;
}

double Tune::likenessTo(const Tune& other) const {
  const std::vector<Figure> mine = figures(), theirs = other.figures();
  const std::set<Figure> known(theirs.begin(), theirs.end());
  const auto shared =
      std::count_if(mine.begin(), mine.end(), [&](const Figure& f) { return known.count(f) > 0; });
  // The share is of this tune's figures, repeats counted, so the two tunes can give different
  // answers about each other. Fewer than six notes make no figure and give 0.
  return mine.empty() ? 0 : static_cast<double>(shared) / mine.size();
}

void Tune::markParallels(std::vector<std::string>& marks) const {
  const auto bassAt = [&](double beat) -> const Sung* {
    const Sung* sounding = nullptr;
    for (const Sung& note : _bass) {
      // The last start wins and the note's end is ignored, so a bass tone holds until the next
      // one.
      if (note.beat <= beat + SameTime) sounding = &note;
    }
    return sounding;
  };
  for (std::size_t i = 0; i + 1 < _notes.size(); ++i) {
    const Sung& from = _notes[i];
    const Sung& to = _notes[i + 1];
    // Ten tolerances back, because bassAt adds one itself: this finds the bass before the new tune
    // note, even when both move together.
    const Sung* low = bassAt(to.beat - 10 * SameTime);
    const Sung* lower = bassAt(to.beat);
    if (low == nullptr || low == lower || to.beat - from.beat > _beatsPerBar) continue;
    const int rise = to.height - from.height, bassRise = lower->height - low->height;
    const int first = (from.height - low->height) % 12, second = (to.height - lower->height) % 12;
    // A4 to B4 over D3 to E3: both rise by 2, and 19 % 12 is 7 before and after, so these are
    // fifths.
    if (rise == 0 || sign(rise) != sign(bassRise) || first != second || (first != 0 && first != 7)) continue;
    marks.push_back(place(to.beat) + ": parallel " + (first == 0 ? "octaves" : "fifths") + " with the bass");
  }
}

void Tune::markSilence(std::vector<std::string>& marks) const {
  std::vector<bool> sings(_bars);
  for (const Sung& note : _notes) {
    // Steps of half a bar let a long note reach the bars it is held through: from beat 2 for 8
    // beats, four to the bar, it touches bars 0, 1 and 2.
    for (double beat = note.beat; beat < note.beat + note.beats - SameTime; beat += _beatsPerBar / 2) {
      sings[std::min<std::size_t>(_bars - 1, beat / _beatsPerBar + SameTime)] = true;
    }
  }
  while (!sings.empty() && !sings.back()) sings.pop_back();  // the end belongs to the band
  for (std::size_t bar = 0; bar < sings.size(); ++bar) {
    if (!sings[bar]) marks.push_back(place(bar * _beatsPerBar) + ": nothing is sung");
  }
}

// A stranger that lasts a beat grates on its neighbour, unless it moves there.
void Tune::markStrangers(const Score& score, std::vector<std::string>& marks) const {
  for (const Score::Part& part : score.parts()) {
    const std::vector<Sung> notes = sung(score.notesOf(part));
    for (std::size_t i = 0; i < notes.size(); ++i) {
      if (notes[i].beats < 1 - SameTime) continue;
      const std::vector<std::string>& chord = score.chordAt(notes[i].beat + SameTime);
      const auto grates = [&](const std::string& tone) {
        // The second remainder makes negative distances positive: B4 against C5 is -1 and becomes
        // 11, a semitone just like 1.
        const int distance = ((notes[i].height - heightOf(tone)) % 12 + 12) % 12;
        return distance == 1 || distance == 11;
      };
      const auto same = [&](const std::string& tone) { return (notes[i].height - heightOf(tone)) % 12 == 0; };
      if (std::any_of(chord.begin(), chord.end(), same) || std::none_of(chord.begin(), chord.end(), grates)) {
        continue;
      }
      if (i + 1 < notes.size() && std::abs(notes[i + 1].step - notes[i].step) <= 1) continue;
      marks.push_back(place(notes[i].beat) + ": the " + part.name + " stays on a stranger");
    }
  }
}

// Two parts a semitone apart that meet on a beat and stay, unless the chord has both tones.
void Tune::markRubs(const Score& score, std::vector<std::string>& marks) const {
  constexpr double Passing = 0.5;  // beats
  std::vector<std::vector<Sung>> parts;
  for (const Score::Part& part : score.parts()) parts.push_back(sung(score.notesOf(part)));
  for (std::size_t a = 0; a < parts.size(); ++a) {
    for (std::size_t b = 0; b < parts.size(); ++b) {
      if (a == b) continue;
      std::size_t other = 0;
      for (const Sung& note : parts[a]) {
        // Counts on notes in order of time: the index only moves forward, to the first note of the
        // other part that hasn't ended yet.
        while (other < parts[b].size() &&
               parts[b][other].beat + parts[b][other].beats <= note.beat + SameTime)
          ++other;
        if (other == parts[b].size()) break;
        const Sung& met = parts[b][other];
        const double until = std::min(note.beat + note.beats, met.beat + met.beats);
        const bool onBeat = std::abs(note.beat - std::round(note.beat)) < SameTime;
        if (!onBeat || met.beat > note.beat + SameTime || until - note.beat < Passing + SameTime) continue;
        // Pairs are tried in both orders, so that either part may be the one that enters later.
        // When both start at once, both orders find them, and only the one with a < b tells.
        if (met.beat > note.beat - SameTime && b < a) continue;  // told already
        const int distance = (std::abs(note.height - met.height)) % 12;
        if (distance != 1 && distance != 11) continue;
        const std::vector<std::string>& chord = score.chordAt(note.beat + SameTime);
        const auto has = [&](int height) {
          return std::any_of(chord.begin(), chord.end(),
                             [&](const std::string& t) { return (height - heightOf(t)) % 12 == 0; });
        };
        if (has(note.height) && has(met.height)) continue;
        marks.push_back(place(note.beat) + ": " + score.parts()[a].name + " and " + score.parts()[b].name +
                        " rub");
      }
    }
  }
}

std::vector<std::string> Tune::marks(const Score& score) const {
  std::vector<std::string> marks;
  markParallels(marks);
  markSilence(marks);
  markStrangers(score, marks);
  markRubs(score, marks);
  if (!score.has("ceiling")) return marks;
  const int highest = heightOf(score.word("ceiling"));
  for (const Sung& note : _notes) {
    if (note.height > highest) marks.push_back(place(note.beat) + ": too high");
  }
  return marks;
}

}  // namespace synth
