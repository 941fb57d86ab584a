#include "synth/Score.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace synth {

namespace {

constexpr double SameTime = 1e-6;  // beats
const std::string Harmony = "harmony";
const std::map<std::string, double> Dynamics = {{"pp", -14}, {"p", -9}, {"mp", -5},
                                                {"mf", -2},  {"f", 1},  {"ff", 3}};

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

std::string trimmed(const std::string& text) {
  const std::size_t first = text.find_first_not_of(" \t\r");
  if (first == std::string::npos) return "";
  return text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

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

}  // namespace

Score::Score(const std::string& text) {
  Section* section = nullptr;
  for (const std::string& line : split(text, '\n')) {
    const std::string written = trimmed(line.substr(0, line.find("//")));
    if (written.empty()) continue;
    try {
      readLine(written, section);
    } catch (const std::exception& error) {
      throw std::runtime_error(std::string(error.what()) + " in the line: " + written);
    }
  }
  _form = words(_head["form"]);
  for (const std::string& name : _form) {
    if (_sections.count(name) == 0) throw std::runtime_error("the form asks for an unknown section " + name);
  }
  _beatsPerBar = number("beats").value_or(4);
  _beatSeconds = 60 / number("tempo").value_or(120);
  _swing = number("swing").value_or(0.5);
}

std::size_t Score::barsIn(const Section& section) {
  std::size_t longest = 0;
  for (const auto& [part, bars] : section) longest = std::max(longest, bars.size());
  return longest;
}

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
    section = &_sections[rest];
  } else if (section != nullptr && rest.find('|') != std::string::npos) {
    readBars(word, rest, *section);
  } else {
    _head[word] = rest;
  }
}

void Score::readPart(const std::string& text) {
  const std::vector<std::string> options = words(text);
  Part part;
  part.name = part.instrument = options.at(0);
  const std::map<std::string, double*> numbers = {{"gain", &part.gain},
                                                  {"pan", &part.pan},
                                                  {"room", &part.room},
                                                  {"strum", &part.strumSeconds},
                                                  {"loose", &part.looseSeconds}};
  for (std::size_t i = 1; i < options.size(); ++i) {
    const std::size_t equals = options[i].find('=');
    const std::string option = options[i].substr(0, equals);
    const std::string value = equals == std::string::npos ? "" : options[i].substr(equals + 1);
    if (option == "on") {
      part.instrument = value;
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
  const double force = Dynamics.at(dynamic.empty() ? "mf" : dynamic);
  std::vector<Bar>& bars = section[name];
  const std::size_t firstBar = bars.size();
  for (const std::string& bar : split(text.substr(first + 1), '|')) {
    std::vector<std::string> tokens = words(bar);
    if (tokens.empty()) throw std::runtime_error("an empty bar");
    if (tokens.front() == "%") {
      if (bars.size() == firstBar) throw std::runtime_error("no bar before the %");
      tokens = bars.back().tokens;
    }
    bars.push_back({tokens, force});
  }
}

const std::vector<std::string>& Score::chordAt(const Section& section, std::size_t bar, double place) const {
  const std::vector<std::string>& row = section.at(Harmony).at(bar).tokens;
  const std::string& name = row[std::min<std::size_t>(row.size() - 1, place * row.size())];
  const auto chord = _chords.find(name);
  if (chord == _chords.end()) throw std::runtime_error("there is no chord '" + name + "'");
  return chord->second;
}

std::vector<std::string> Score::pitchesOf(const std::string& token, const Section& section, std::size_t bar,
                                          double place) const {
  if (token != "d" && token != "u" && token != "c") return split(token, '+');
  std::vector<std::string> chord = chordAt(section, bar, place);
  if (token == "u") {  // the way up catches only three strings
    std::reverse(chord.begin(), chord.end());
    chord.resize(std::min<std::size_t>(chord.size(), 3));
  }
  return chord;
}

void Score::appendBar(std::vector<Note>& notes, const Section& section, const Bar& bar, std::size_t index,
                      double start) const {
  const double width = _beatsPerBar / bar.tokens.size();
  for (std::size_t i = 0; i < bar.tokens.size(); ++i) {
    const double beat = start + i * width;
    std::string token = bar.tokens[i];
    if (token == ".") continue;
    if (token == "-") {
      const bool sounds =
          !notes.empty() && std::abs(notes.back().beat + notes.back().beats - beat) < SameTime;
      if (sounds) notes.back().beats += width;
      continue;
    }
    const auto marked = [&](char mark) { return token.find(mark) != std::string::npos; };
    const double force = bar.force + (marked('!') ? 3 : marked('?') ? -5 : 0);
    const bool slides = marked('~');
    token.resize(token.find_last_not_of("!?~") + 1);
    const double place = static_cast<double>(i) / bar.tokens.size();
    notes.push_back({beat, width, pitchesOf(token, section, index, place), force, slides});
  }
}

std::vector<Score::Note> Score::notesOf(const Part& part) const {
  std::vector<Note> notes;
  double start = 0;
  for (const std::string& name : _form) {
    const Section& section = _sections.at(name);
    const auto bars = section.find(part.name);
    for (std::size_t i = 0; bars != section.end() && i < bars->second.size(); ++i) {
      appendBar(notes, section, bars->second[i], i, start + i * _beatsPerBar);
    }
    start += barsIn(section) * _beatsPerBar;
  }
  return notes;
}

double Score::secondAt(double beat) const {
  const double whole = std::floor(beat);
  const double x = beat - whole;
  const double swung = x < 0.5 ? x * 2 * _swing : _swing + (x - 0.5) * 2 * (1 - _swing);
  return (whole + swung) * _beatSeconds;
}

std::optional<double> Score::number(const std::string& word) const {
  const auto found = _head.find(word);
  if (found == _head.end()) return std::nullopt;
  return numberFrom(found->second);
}

double Score::seconds() const {
  std::size_t bars = 0;
  for (const std::string& name : _form) bars += barsIn(_sections.at(name));
  return bars * _beatsPerBar * _beatSeconds;
}

}  // namespace synth
