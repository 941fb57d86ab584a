// Reads a piece of music written as text. A head gives tempo and form, then come one line for each
// part and chord, then sections with one line of bars a part. A bar's tokens share it evenly:
//   D5      a note; G3+B3 are two together; F#5~ slides there
//   - .     goes on; silence
//   A4,B4   share the place of one
//   ! ?     after a note: louder, softer
//   d u c   strums the bar's chord down or up, or plucks it
//   1 2 3 4 one string of the chord
//   x       an unpitched stroke
//   %       the bar before
//   ...     as the last bar: so on to the section's end
// The row "harmony" names the chords; a line "chord Em9 = F#4 D4 G4 B4" adds one to those that every player
// knows.
// Before the bars stands how loud they are, "mf", or where they come from and go to, "p-f". A section
// may start as a copy ("section Again like=Verse") and write only what changes, and it says who has
// its tune ("tune=whistle").
#pragma once

#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace synth {

class Score {
 public:
  struct Note {
    double beat;
    double beats;
    std::vector<std::string> pitches;  // "x": unpitched
    double force;                      // dB
    bool slides;                       // here from the note before
  };

  struct Part {
    std::string name;
    std::string instrument;
    double gain = 0;              // dB
    double pan = 0;               // -1 left, 1 right
    double room = -12;            // dB of echo
    double strumSeconds = 0;      // between the strings of a chord
    double looseSeconds = 0.004;  // how far a stroke may miss its time
    int octave = 0;               // by how many it plays what is written higher
  };

  struct Passage {  // a section of the form
    std::string section;
    std::string tune;  // the part that has it
    double beat, beats;
  };

  // Throws std::runtime_error with the faulty line.
  explicit Score(const std::string& text);

  const std::vector<Part>& parts() const { return _parts; }
  const std::vector<Passage>& passages() const { return _passages; }
  // In the order of playing.
  std::vector<Note> notesOf(const Part& part) const;
  // What one would hum: in each section the part that has its tune.
  std::vector<Note> tune() const;
  const std::vector<std::string>& chordAt(double beat) const;
  double beatsPerBar() const { return _beatsPerBar; }
  std::size_t bars() const { return std::lround(_beats / _beatsPerBar); }

  // Swing: the second eighth of each beat comes later. Over the last bars a piece may slow down
  // ("slows 2 1.4": two bars, in the end 1.4 times as slow).
  double secondAt(double beat) const;

  // A value of the head, such as "level".
  std::optional<double> number(const std::string& word) const;
  bool has(const std::string& word) const { return _head.count(word) > 0; }
  const std::string& word(const std::string& word) const { return _head.at(word); }
  // Of all that is written; without what rings on.
  double seconds() const;

 private:
  using Bar = std::vector<std::string>;  // tokens
  struct Row {                           // what one part plays in a section
    std::vector<Bar> bars;
    double from, to;  // dB
    bool goesOn = false;

    const Bar& bar(std::size_t index) const { return goesOn ? bars[index % bars.size()] : bars.at(index); }
  };
  struct Section {
    std::map<std::string, Row> rows;  // by part
    std::string tune;                 // a part
  };

  static std::size_t barsIn(const Section& section);
  void readLine(const std::string& line, Section*& section);
  Section* readSection(const std::string& text);
  void readPart(const std::string& text);
  void readBars(const std::string& name, const std::string& text, Section& section);
  // The chord that sounds at a place from 0 to 1 within a bar.
  const std::vector<std::string>& chordAt(const Section& section, std::size_t bar, double place) const;
  std::vector<std::string> pitchesOf(const std::string& token, const Section& section, std::size_t bar,
                                     double place) const;
  // The part's notes in one section of the form, which starts at this beat.
  void appendSection(std::vector<Note>& notes, const Part& part, const Section& section, double start) const;
  void appendToken(std::vector<Note>& notes, std::string token, const Section& section, std::size_t bar,
                   double start, double place, double width, double force) const;
  double accentAt(double place) const;

  std::map<std::string, std::string> _head;
  std::vector<Part> _parts;
  std::map<std::string, std::vector<std::string>> _chords;
  std::map<std::string, Section> _sections;
  std::vector<Passage> _passages;
  double _beatsPerBar = 4;
  double _beatSeconds = 0.5;
  double _swing = 0.5;
  double _beats = 0;                    // of the whole form
  double _slowBeats = 0, _slowest = 1;  // at the end
};

}  // namespace synth
