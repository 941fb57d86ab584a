/*
 * Reads a folder of recipes and scores into one list of named pieces and turns a piece into stereo
 * sound on request. The constructor loads the instruments first, then the scores, then the other
 * recipe files, and passes each piece to add, which refuses a name already taken, so music and
 * effects share one set of names. render chooses the music or the effect path by what the piece
 * holds and gives both the same instruments.
 */
#include "synth/Catalogue.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "synth/Effect.h"
#include "synth/Music.h"

namespace synth {

namespace {

namespace fs = std::filesystem;

const std::string InstrumentFile = "instruments.json";

std::string readText(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + path.string());
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

Json readJson(const fs::path& path) {
  try {
    return Json::parse(readText(path));
  } catch (const Json::exception& error) {
    // The parser's errors don't know the file, so the path is put in front here. What readText
    // throws passes by unchanged, as it already has the path.
    throw std::runtime_error(path.string() + ": " + error.what());
  }
}

std::vector<fs::path> filesIn(const fs::path& folder, const std::string& extension) {
  std::vector<fs::path> files;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    if (entry.path().extension() == extension) files.push_back(entry.path());
  }
  // A directory is listed in no set order; sorted, the pieces come in the same order on every run.
  std::sort(files.begin(), files.end());
  return files;
}

}  // namespace

bool Piece::endless() const {
  if (const Score* score = std::get_if<Score>(&content)) return score->has("loop");
  return std::get<Json>(content).contains("loop");
}

Format Piece::format() const {
  constexpr double LongSeconds = 10;
  const Score* score = std::get_if<Score>(&content);
  if (score == nullptr) {
    // A recipe without a loop counts as 0 s and gives Flac, and so does a loop of exactly 10 s.
    return std::get<Json>(content).value("loop", 0.0) > LongSeconds ? Format::Ogg : Format::Flac;
  }
  return score->has("mp3") ? Format::Mp3 : Format::Ogg;
}

Catalogue::Catalogue(const std::string& folder)
    : _instruments(readJson(fs::path(folder) / "recipes" / InstrumentFile)) {
  for (const fs::path& file : filesIn(fs::path(folder) / "scores", ".txt")) {
    try {
      add({file.stem(), file.filename(), Score(readText(file))});
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  }
  for (const fs::path& file : filesIn(fs::path(folder) / "recipes", ".json")) {
    if (file.filename() == InstrumentFile) continue;
    // Needs a name of its own: items() only refers to the object, and a temporary would be gone
    // before the loop ran.
    const Json recipes = readJson(file);
    for (const auto& [name, recipe] : recipes.items()) add({name, file.filename(), recipe});
  }
}

void Catalogue::add(Piece piece) {
  for (const Piece& other : _pieces) {
    if (other.name == piece.name) throw std::runtime_error("two sounds are called " + piece.name);
  }
  _pieces.push_back(std::move(piece));
}

Stereo Catalogue::render(const Piece& piece) const {
  try {
    if (const Score* score = std::get_if<Score>(&piece.content)) {
      return renderMusic(piece.name, *score, _instruments);
    }
    return renderEffect(piece.name, std::get<Json>(piece.content), _instruments);
  } catch (const std::exception& error) {
    throw std::runtime_error(piece.name + ": " + error.what());
  }
}

}  // namespace synth
