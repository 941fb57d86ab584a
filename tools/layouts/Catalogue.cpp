/*
 * Reads the .txt files of a folder line by line through a single CatalogueReader, which hands
 * picture rows and statements to a FigureWriter and stores what comes out as a figure or a motif.
 * The reader lives across all files, so a motif must be read before the figures that put it. The
 * figures come back sorted by id, and an id used twice is an error.
 */
#include "Catalogue.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>

#include "FigureWriter.h"

namespace {

// stod is content with a number at the start, so the end is checked too: "7H" stops after one
// character and is no number.
bool isNumber(const std::string& text) {
  std::size_t end = 0;
  try {
    std::stod(text, &end);
  } catch (const std::exception&) {
    return false;
  }
  return end == text.size();
}

Statement readStatement(const std::string& line) {
  static const std::set<std::string> flags = {"peak", "back", "flip"};
  static const std::set<std::string> settings = {"turn", "pile", "as"};
  static const std::set<std::string> literal = {"values", "draw"};  // whose numbers are cards
  std::istringstream words(line);
  Statement statement;
  words >> statement.verb;
  for (std::string word; words >> word;) {
    const auto comma = word.find(',');
    // Tested first, so that the 7 in `values 7 KH` stays a word instead of becoming a number.
    if (literal.count(statement.verb)) {
      statement.words.push_back(word);
    } else if (flags.count(word)) {
      statement.options[word] = "";
    } else if (settings.count(word)) {
      // Takes the next word as it is, whatever it looks like; a setting at the end of the line
      // throws.
      if (!(words >> statement.options[word])) throw std::runtime_error(word + " of what?");
    } else if (comma != std::string::npos) {
      statement.points.push_back({std::stod(word.substr(0, comma)), std::stod(word.substr(comma + 1))});
    } else if (isNumber(word)) {
      statement.numbers.push_back(std::stod(word));
    } else {
      statement.words.push_back(word);
    }
  }
  return statement;
}

// `ID NAME` starts a figure and `motif NAME` a part for later ones; the indented lines after it describe it.
class CatalogueReader {
 public:
  std::vector<Figure> figures;

  void readLine(const std::string& line) {
    // Blank lines don't end a figure. A '#' counts as a comment only in the first column.
    if (line.find_first_not_of(' ') == std::string::npos || line[0] == '#') return;
    if (line[0] != ' ') {
      // Must come before _id and _name change, as finish files the earlier figure under them.
      finish();
      std::istringstream header(line);
      std::string id;
      header >> id;
      if (id != "motif" && !isNumber(id)) throw std::runtime_error("a figure needs an id");
      // The -1 tells finish that this is a motif.
      _id = isNumber(id) ? std::stoi(id) : -1;
      std::getline(header >> std::ws, _name);
      if (_name.empty()) throw std::runtime_error("a figure needs a name");
      _writer = std::make_unique<FigureWriter>(_motifs);
      return;
    }
    if (!_writer) throw std::runtime_error("a line outside a figure");
    const auto start = line.find_first_not_of(' ');
    if (line[start] == '|' || line[start] == '>') {
      // Blanks after the mark are kept, since they set the columns.
      _writer->addRow(line.substr(start + 1), line[start] == '>');
    } else {
      _writer->add(readStatement(line));
    }
  }

  void finish() {
    if (!_writer) return;
    Figure figure = _writer->finish();
    // Makes a second finish do nothing, and a line before the next header an error.
    _writer.reset();
    figure.id = _id;
    figure.name = _name;
    if (_id >= 0) {
      figures.push_back(std::move(figure));
    } else {
      // Only the cards are kept of a motif, and a later one of the same name replaces it.
      _motifs[_name] = figure.cards;
    }
  }

 private:
  int _id = -1;
  std::string _name;
  std::unique_ptr<FigureWriter> _writer;
  FigureWriter::Motifs _motifs;
};

}  // namespace

std::vector<Figure> readCatalogue(const std::string& folder) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".txt") files.push_back(entry.path());
  // false sorts before true, so motifs.txt comes first and the rest follow by path.
  std::ranges::sort(files, {}, [](const auto& path) { return std::pair(path.stem() != "motifs", path); });

  CatalogueReader reader;
  for (const auto& path : files) {
    std::ifstream file(path);
    int number = 0;
    try {
      for (std::string line; std::getline(file, line);) {
        ++number;
        reader.readLine(line);
      }
      // No header follows the last figure of a file, so it is closed here, and its faults carry
      // the last line's number.
      reader.finish();
    } catch (const std::exception& fault) {
      throw std::runtime_error(path.filename().string() + ":" + std::to_string(number) + ": " + fault.what());
    }
  }
  // Brings equal ids side by side for the check below.
  std::sort(reader.figures.begin(), reader.figures.end(),
            [](const auto& a, const auto& b) { return a.id < b.id; });
  for (std::size_t i = 1; i < reader.figures.size(); ++i)
    if (reader.figures[i].id == reader.figures[i - 1].id)
      throw std::runtime_error("two figures " + std::to_string(reader.figures[i].id));
  return std::move(reader.figures);
}
