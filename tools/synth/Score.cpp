/*
 * Turns the written text into a timetable and answers questions about it. The constructor sorts
 * the lines into head values, parts, chords and sections, then lays the sections named by the form
 * end to end, each with its first beat. Tokens stay text until somebody asks for notes; then the
 * passages are walked in order and each token becomes a note in beats, or lengthens the one
 * before. Seconds come in last, through one function that bends the beat for swing and for a slow
 * ending. A part must be written before its rows, and a section before another copies it.
 */
#include "synth/Score.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace synth {

namespace {

// Places in a bar are sums of fractions such as 1/3, which seldom come out exact, so beats are
// compared with this slack.
constexpr double SameTime = 1e-6;  // beats
// A row of this name holds chord names, so it needs no part of its own.
const std::string Harmony = "harmony";
const std::map<std::string, double> Dynamics = {{"pp", -14}, {"p", -9}, {"mp", -5},
                                                {"mf", -2},  {"f", 1},  {"ff", 3}};

// What the ukulele player's fingers know, string by string.
const std::map<std::string, std::vector<std::string>> UkuleleChords = {
    {"G", {"G4", "D4", "G4", "B4"}},     {"Gmaj7", {"G4", "D4", "F#4", "B4"}},
    {"D", {"A4", "D4", "F#4", "A4"}},    {"Dsus4", {"G4", "D4", "G4", "A4"}},
    {"D7", {"A4", "C4", "F#4", "A4"}},   {"Dmaj7", {"A4", "D4", "F#4", "C#5"}},
    {"Em", {"G4", "E4", "G4", "B4"}},    {"Em7", {"G4", "D4", "E4", "B4"}},
    {"C", {"G4", "C4", "E4", "C5"}},     {"Cmaj7", {"G4", "C4", "E4", "B4"}},
    {"Am", {"A4", "C4", "E4", "A4"}},    {"Am7", {"G4", "C4", "E4", "A4"}},
    {"A", {"A4", "C#4", "E4", "A4"}},    {"A7", {"G4", "C#4", "E4", "A4"}},
    {"Asus4", {"A4", "D4", "E4", "A4"}}, {"Bm", {"B4", "D4", "F#4", "B4"}},
    {"Bm7", {"A4", "D4", "F#4", "B4"}},  {"F#m", {"A4", "C#4", "F#4", "A4"}},
    {"C#o", {"G4", "C#4", "E4", "B4"}},  {"F#o", {"A4", "E4", "F#4", "C5"}},
};

// Empty pieces between two separators are kept, but none comes after a closing one: "a|b|" gives
// two pieces. So a row may end with a bar line without gaining an empty bar.
std::vector<std::string> split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

std::vector<std::string> words(const std::string& text) {
  std::istringstream stream(text);
  std::vector<std::string> result;
  for (std::string word; stream >> word;) result.push_back(word);
  return result;
}

// The carriage return goes too, so a text with Windows line ends reads the same. A blank line
// becomes empty.
std::string trimmed(const std::string& text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  if (first == std::string::npos) return "";
  return text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

// std::stod stops quietly at the first character it can't use, so the count of characters read
// must match the whole text: "12x" is refused. Text without a number and a number out of range end
// in the same error.
double numberFrom(const std::string& text) {
  std::size_t read = 0;
  double value = 0;
  try {
    value = std::stod(text, &read);
  } catch (const std::exception&) {
    read = 0;
  }
  if (read == 0 || read != text.size()) throw std::runtime_error("'" + text + "' is no number");
  return value;
}

// "gain=-3"
std::pair<std::string, std::string> optionOf(const std::string& text) {
  // Without an equals sign the whole text is the name and the value is empty.
  const std::size_t equals = text.find('=');
  return {text.substr(0, equals), equals == std::string::npos ? "" : text.substr(equals + 1)};
}

// Changes just the last character, "F#4" to "F#5", so the octave must stay a single digit. The
// unpitched "x" has none and passes unchanged.
std::string inOctave(std::string note, int octavesUp) {
  if (std::isdigit(static_cast<unsigned char>(note.back()))) note.back() += octavesUp;
  return note;
}

}  // namespace

// The known chords are copied in first, so that a chord line can replace one of them as well as
// add to them.
Score::Score(const std::string& text) : _chords(UkuleleChords) {
  // Null until the first section line. It points into the map of sections, whose entries stay
  // where they are when others are added.
  Section* current = nullptr;
  for (const std::string& line : split(text, '\n')) {
    const std::string written = trimmed(line.substr(0, line.find("//")));
    if (written.empty()) continue;
    try {
      readLine(written, current);
    } catch (const std::exception& error) {
      // Whatever went wrong, even a failed at(), leaves here as one type of error with its line.
      throw std::runtime_error(std::string(error.what()) + " in the line: " + written);
    }
  }
  // Read after all the lines, so the head's order doesn't matter. A tempo of 120 gives half a
  // second a beat.
  _beatsPerBar = number("beats").value_or(4);
  _beatSeconds = 60 / number("tempo").value_or(120);
  _swing = number("swing").value_or(0.5);
  // A head without a form gives no words, hence no passages and a length of 0.
  for (const std::string& name : words(_head["form"])) {
    const auto section = _sections.find(name);
    if (section == _sections.end()) throw std::runtime_error("the form asks for an unknown section " + name);
    // Eight bars of four beats make 32, so the next passage starts 32 beats later.
    const double beats = barsIn(section->second) * _beatsPerBar;
    _passages.push_back({name, section->second.tune, _beats, beats});
    _beats += beats;
  }
  const std::vector<std::string> slows = words(_head["slows"]);
  if (slows.size() == 2) {
    _slowBeats = numberFrom(slows[0]) * _beatsPerBar;
    _slowest = numberFrom(slows[1]);
  }
}

// The longest written row sets the section's length. A row that ends in "..." counts just the bars
// before the dots.
std::size_t Score::barsIn(const Section& section) {
  std::size_t longest = 0;
  for (const auto& [part, row] : section.rows) longest = std::max(longest, row.bars.size());
  return longest;
}

// The first word decides. A line with a bar line in it is a row once a section is open; what is
// left over becomes a head value, and a later one replaces an earlier one of the same name.
void Score::readLine(const std::string& line, Section*& section) {
  const std::size_t space = line.find(' ');
  const std::string word = line.substr(0, space);
  const std::string rest = space == std::string::npos ? "" : trimmed(line.substr(space));
  if (word == "part") {
    readPart(rest);
  } else if (word == "chord") {
    const std::size_t equals = rest.find('=');
    if (equals == std::string::npos) throw std::runtime_error("a chord needs its notes");
    _chords[trimmed(rest.substr(0, equals))] = words(rest.substr(equals + 1));
  } else if (word == "section") {
    section = readSection(rest);
  } else if (section != nullptr && rest.find('|') != std::string::npos) {
    readBars(word, rest, *section);
  } else {
    _head[word] = rest;
  }
}

Score::Section* Score::readSection(const std::string& text) {
  const std::vector<std::string> options = words(text);
  Section section;
  for (std::size_t i = 1; i < options.size(); ++i) {
    const auto [option, value] = optionOf(options[i]);
    // The copy replaces all that was set so far, the tune too, so "like" has to stand before
    // "tune" in the line. It takes the model as it is now; rows added to the model later don't
    // reach it.
    if (option == "like") {
      const auto model = _sections.find(value);
      if (model == _sections.end()) throw std::runtime_error("there is no section '" + value + "' yet");
      section = model->second;
    } else if (option == "tune") {
      section.tune = value;
    } else {
      throw std::runtime_error("a section knows no '" + option + "'");
    }
  }
  // A section written twice under one name starts anew. The pointer leads to the stored section,
  // not to the local one, so the rows that follow land in the map.
  return &(_sections[options.at(0)] = section);
}

void Score::readPart(const std::string& text) {
  const std::vector<std::string> options = words(text);
  Part part;
  part.name = part.instrument = options.at(0);
  // The table points into the local part, which is therefore copied into the list only after its
  // options are read. The octave is an int and can't stand here, so it has a branch of its own.
  const std::map<std::string, double*> numbers = {{"gain", &part.gain},
                                                  {"pan", &part.pan},
                                                  {"room", &part.room},
                                                  {"strum", &part.strumSeconds},
                                                  {"loose", &part.looseSeconds}};
  for (std::size_t i = 1; i < options.size(); ++i) {
    const auto [option, value] = optionOf(options[i]);
    if (option == "on") {
      part.instrument = value;
    } else if (option == "octave") {
      part.octave = numberFrom(value);
    } else if (numbers.count(option) > 0) {
      *numbers.at(option) = numberFrom(value);
    } else {
      throw std::runtime_error("a part knows no '" + option + "'");
    }
  }
  _parts.push_back(part);
}

void Score::readBars(const std::string& name, const std::string& text, Section& section) {
  const bool known = std::any_of(_parts.begin(), _parts.end(), [&](const Part& p) { return p.name == name; });
  if (!known && name != Harmony) throw std::runtime_error("there is no part '" + name + "'");
  const std::size_t first = text.find('|');
  const std::string dynamic = trimmed(text.substr(0, first));
  const std::size_t dash = dynamic.find('-');
  // "p-f" goes from -9 to 1; a single "p" stays at -9; nothing before the first bar line means
  // "mf". An unknown mark makes at() throw.
  const double from = Dynamics.at(dynamic.empty() ? "mf" : dynamic.substr(0, dash));
  const double to = dash == std::string::npos ? from : Dynamics.at(dynamic.substr(dash + 1));
  Row row{{}, from, to};
  for (const std::string& bar : split(text.substr(first + 1), '|')) {
    const std::vector<std::string> tokens = words(bar);
    if (tokens.empty() || row.goesOn) throw std::runtime_error("an empty bar, or one after the end");
    const bool repeats = tokens.front() == "%" || tokens.front() == "...";
    if (repeats && row.bars.empty()) throw std::runtime_error("no bar before the " + tokens.front());
    row.goesOn = tokens.front() == "...";
    // "%" stores a second copy of the bar before. The dots store nothing and only set the flag;
    // Row::bar then goes round the written bars from the first, so after two written bars the
    // third is the first again.
    if (!row.goesOn) row.bars.push_back(repeats ? row.bars.back() : tokens);
  }
  // Replaces a row copied from a model, which is how a section writes only what changes.
  section.rows[name] = row;
}

const std::vector<std::string>& Score::chordAt(double beat) const {
  // A passage is over at its very end, so the beat where two meet belongs to the second.
  const auto isOver = [beat](const Passage& passage) { return passage.beat + passage.beats <= beat; };
  const auto passage = std::find_if_not(_passages.begin(), _passages.end(), isOver);
  if (passage == _passages.end()) throw std::out_of_range("the piece is over");
  // The whole part is the bar and the fraction the place in it: beat 38 in a passage from beat 32,
  // with four beats a bar, gives 1.5, the middle of the second bar.
  const double bar = (beat - passage->beat) / _beatsPerBar;
  return chordAt(_sections.at(passage->section), bar, std::fmod(bar, 1));
}

const std::vector<std::string>& Score::chordAt(const Section& section, std::size_t bar, double place) const {
  const Bar& names = section.rows.at(Harmony).bar(bar);
  // The names share the bar evenly: with two, place 0.75 gives 1.5 and so the second. The minimum
  // keeps a place near 1 from running past the last name.
  const std::string& name = names[std::min<std::size_t>(names.size() - 1, place * names.size())];
  const auto chord = _chords.find(name);
  if (chord == _chords.end()) throw std::runtime_error("there is no chord '" + name + "'");
  return chord->second;
}

std::vector<std::string> Score::pitchesOf(const std::string& token, const Section& section, std::size_t bar,
                                          double place) const {
  // A written pitch has a letter and an octave, so a single digit can't be mistaken for one.
  const bool string = token.size() == 1 && token.front() >= '1' && token.front() <= '4';
  if (!string && token != "d" && token != "u" && token != "c") return split(token, '+');
  std::vector<std::string> chord = chordAt(section, bar, place);
  if (string) return {chord.at(token.front() - '1')};
  if (token == "u") {  // the way up catches only three strings
    // Turned round first, so the strings that drop out are the first ones: G4 D4 G4 B4 becomes B4
    // G4 D4.
    std::reverse(chord.begin(), chord.end());
    chord.resize(std::min<std::size_t>(chord.size(), 3));
  }
  return chord;
}

// The pulse: a bar's first beat is strong, and the third of four; what lies between beats is weak.
double Score::accentAt(double place) const {
  // In four beats, place 0.5 is beat 2 and gains 1 dB, 0.25 is beat 1 and gains nothing, and 0.125
  // lies between beats and loses 1 dB.
  const double beat = place * _beatsPerBar;
  if (std::abs(beat - std::round(beat)) > SameTime) return -1;
  const bool strong = beat < SameTime || (_beatsPerBar == 4 && std::abs(beat - 2) < SameTime);
  return strong ? 1 : 0;
}

// `place` and `width` are parts of the bar, which starts at beat `start`.
void Score::appendToken(std::vector<Note>& notes, std::string token, const Section& section, std::size_t bar,
                        double start, double place, double width, double force) const {
  if (token == ".") return;
  const double beat = start + place * _beatsPerBar;
  const double beats = width * _beatsPerBar;
  if (token == "-") {
    // Only a note that ends right here is lengthened; after a silence the dash stays silent. The
    // list runs on through the passages, so a dash can hold a note over a bar line or into the
    // next section.
    const bool sounds = !notes.empty() && std::abs(notes.back().beat + notes.back().beats - beat) < SameTime;
    if (sounds) notes.back().beats += beats;
    return;
  }
  const auto marked = [&](char mark) { return token.find(mark) != std::string::npos; };
  // "D5!" on a first beat at "mf" comes to -2 + 1 + 3 = 2 dB. The marks are looked up before the
  // next lines cut them off, since the pitch must be bare.
  force += accentAt(place) + (marked('!') ? 3 : marked('?') ? -5 : 0);
  const bool slides = marked('~');
  token.resize(token.find_last_not_of("!?~") + 1);
  notes.push_back({beat, beats, pitchesOf(token, section, bar, place), force, slides});
}

void Score::appendSection(std::vector<Note>& notes, const Part& part, const Section& section,
                          double start) const {
  const auto found = section.rows.find(part.name);
  if (found == section.rows.end()) return;
  const Row& row = found->second;
  const std::size_t count = row.goesOn ? barsIn(section) : row.bars.size();
  // The loudness moves in steps, one a bar, and reaches its goal in the last: "p-f" over five bars
  // gives -9, -6.5, -4, -1.5 and 1. A single bar stays at the first value.
  const double growth = count > 1 ? (row.to - row.from) / (count - 1) : 0;
  const std::size_t firstNote = notes.size();
  for (std::size_t bar = 0; bar < count; ++bar, start += _beatsPerBar) {
    const Bar& tokens = row.bar(bar);
    const double width = 1.0 / tokens.size();
    for (std::size_t i = 0; i < tokens.size(); ++i) {
      const std::vector<std::string> shares = split(tokens[i], ',');
      for (std::size_t k = 0; k < shares.size(); ++k) {
        // In a bar of four tokens each has 0.25; "A4,B4" as the second puts A4 at 0.25 and B4 at
        // 0.375.
        const double share = width / shares.size();
        appendToken(notes, shares[k], section, bar, start, i * width + k * share, share,
                    row.from + growth * bar);
      }
    }
  }
  // Starts at this section's first note, as the earlier ones have already been moved, perhaps by
  // another part's octave.
  for (std::size_t i = firstNote; i < notes.size(); ++i) {
    for (std::string& pitch : notes[i].pitches) pitch = inOctave(pitch, part.octave);
  }
}

std::vector<Score::Note> Score::notesOf(const Part& part) const {
  std::vector<Note> notes;
  for (const Passage& passage : _passages) {
    appendSection(notes, part, _sections.at(passage.section), passage.beat);
  }
  return notes;
}

// A section without a tune, or whose tune names no part, adds nothing and leaves a gap in time.
std::vector<Score::Note> Score::tune() const {
  std::vector<Note> notes;
  for (const Passage& passage : _passages) {
    for (const Part& part : _parts) {
      if (part.name == passage.tune) appendSection(notes, part, _sections.at(passage.section), passage.beat);
    }
  }
  return notes;
}

double Score::secondAt(double beat) const {
  const double whole = std::floor(beat);
  const double x = beat - whole;
  // The first half of the beat is stretched to the swing and the second squeezed into what
  // remains: with 0.6, place 0.5 moves to 0.6 and 0.75 to 0.8. Whole beats stay put, and 0.5
  // changes nothing.
  const double swung = x < 0.5 ? x * 2 * _swing : _swing + (x - 0.5) * 2 * (1 - _swing);
  double late = 0;
  const double slowing = whole + swung - (_beats - _slowBeats);
  // The square makes the tempo slacken evenly, from normal speed to _slowest times as slow at the
  // last beat. Eight slow beats at 1.4 end 0.4 * 64 / 16 = 1.6 beats late. The test also keeps a
  // piece without slowing from dividing by zero.
  if (_slowBeats > 0 && slowing > 0) late = (_slowest - 1) * slowing * slowing / (2 * _slowBeats);
  return (whole + swung + late) * _beatSeconds;
}

// Empty only when the word is missing; a word with an unreadable value throws, so a typing error
// doesn't turn into a default.
std::optional<double> Score::number(const std::string& word) const {
  const auto found = _head.find(word);
  if (found == _head.end()) return std::nullopt;
  return numberFrom(found->second);
}

double Score::seconds() const {
  return secondAt(_beats);
}

}  // namespace synth
