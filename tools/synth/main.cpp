// Makes the game's sounds.
//
//   synth make SOUNDS FOLDER [WHICH...]   renders into a folder
//   synth measure SOUNDS [WHICH...]       prints a table of lengths, levels and colours
//   synth check SOUNDS                    compares them with SOUNDS/measured.tsv
//   synth tunes SOUNDS [WHICH...]         prints a table of the music: how much of it is new, how wide and
//                                         clear it is, and which other tune it resembles
//   synth read SOUNDS [WHICH...]          marks the scores as a teacher would
//   synth balance SOUNDS [WHICH...]       prints how loud each part is in each section; * has the tune
//
// SOUNDS is the folder that holds recipes/ and scores/. WHICH is a sound's name, or the file that
// describes several ("cards.json"); without it, all.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <map>
#include <stdexcept>
#include <thread>

#include "synth/Catalogue.h"
#include "synth/Loudness.h"
#include "synth/Measure.h"
#include "synth/Music.h"
#include "synth/Tune.h"

namespace {

using synth::Catalogue;
using synth::Measured;
using synth::Piece;
using synth::Score;
using synth::Tune;
using Words = std::vector<std::string>;

// Keeps the order of the words, and the catalogue's order within each. A word that matches nothing
// is an error, so a misspelt name doesn't pass for an empty result.
std::vector<Piece> chosen(const Catalogue& catalogue, const Words& which) {
  if (which.empty()) return catalogue.pieces();
  std::vector<Piece> pieces;
  for (const std::string& word : which) {
    const std::size_t before = pieces.size();
    for (const Piece& piece : catalogue.pieces()) {
      if (piece.name == word || piece.source == word) pieces.push_back(piece);
    }
    if (pieces.size() == before) throw std::runtime_error("there is no sound or file " + word);
  }
  return pieces;
}

// Does the work for each piece on all processors. The first error stops it.
void forEach(const std::vector<Piece>& pieces, const std::function<void(std::size_t)>& work) {
  // A shared counter hands out the pieces, so a worker that gets short ones takes more of them.
  // The work runs on several threads at once and must write only to what belongs to its own index.
  std::atomic<std::size_t> next = 0;
  // hardware_concurrency() may answer 0 when it doesn't know.
  const std::size_t processors = std::max(1u, std::thread::hardware_concurrency());
  const std::size_t count = std::min(processors, pieces.size());
  // One slot for each worker, made before a thread starts, so the references stay valid and no
  // lock is needed.
  std::vector<std::exception_ptr> errors(count);
  std::vector<std::thread> workers;
  for (std::exception_ptr& error : errors) {
    workers.emplace_back([&] {
      try {
        for (std::size_t i = next++; i < pieces.size(); i = next++) work(i);
      } catch (...) {
        // An exception that left the thread would end the program. It waits here instead, and the
        // counter jumps to the end, so the others finish the piece in hand and take no more.
        error = std::current_exception();
        next = pieces.size();
      }
    });
  }
  // All are joined before anything is thrown, since destroying a thread that isn't joined ends the
  // program too. Of several errors, the one in the lowest slot is told.
  for (std::thread& worker : workers) worker.join();
  for (const std::exception_ptr& error : errors) {
    if (error) std::rethrow_exception(error);
  }
}

int make(const Catalogue& catalogue, const std::string& folder, const Words& which) {
  // Chosen first, so an unknown name fails before the folder is made.
  const std::vector<Piece> pieces = chosen(catalogue, which);
  std::filesystem::create_directories(folder);
  forEach(pieces, [&](std::size_t i) {
    const std::string path = folder + "/" + pieces[i].name;
    const synth::Format format = pieces[i].format();
    writeSound(path + extensionOf(format), catalogue.render(pieces[i]), format);
    // The game takes the first ending that it finds: one of a former format must not stay.
    for (const synth::Format other : {synth::Format::Flac, synth::Format::Ogg, synth::Format::Mp3}) {
      // Removed only after the new file is written, so a failed rendering leaves the old sound in
      // place.
      if (other != format) std::filesystem::remove(path + extensionOf(other));
    }
  });
  return 0;
}

std::vector<Measured> measured(const Catalogue& catalogue, const Words& which) {
  const std::vector<Piece> pieces = chosen(catalogue, which);
  // Sized beforehand, so that each piece has its own row and the order is kept, whichever worker
  // finishes first.
  std::vector<Measured> rows(pieces.size());
  forEach(pieces, [&](std::size_t i) {
    rows[i] = synth::measure(pieces[i].name, catalogue.render(pieces[i]), pieces[i].endless());
  });
  return rows;
}

int printMeasured(const Catalogue& catalogue, const Words& which) {
  std::cout << tableOf(measured(catalogue, which));
  return 0;
}

// Measures the whole catalogue, since it passes no words on. Returns 1 when there are complaints,
// so a script can stop on it.
int check(const Catalogue& catalogue, const std::string& yardstick) {
  std::ifstream file(yardstick);
  if (!file) throw std::runtime_error("can't read " + yardstick);
  // The extra parentheses keep this from being read as the declaration of a function.
  const std::string table((std::istreambuf_iterator<char>(file)), std::istreambuf_iterator<char>());
  const Words complaints = synth::compare(measured(catalogue, {}), synth::readTable(table));
  for (const std::string& complaint : complaints) std::cerr << complaint << '\n';
  if (complaints.empty()) return 0;
  std::cerr << "Where this is meant: synth measure SOUNDS > SOUNDS/measured.tsv\n";
  return 1;
}

// What is left holds a Score, so the callers can use std::get without a test.
std::vector<Piece> musicAmong(std::vector<Piece> pieces) {
  const auto isEffect = [](const Piece& piece) { return !std::holds_alternative<Score>(piece.content); };
  pieces.erase(std::remove_if(pieces.begin(), pieces.end(), isEffect), pieces.end());
  return pieces;
}

int printTunes(const Catalogue& catalogue, const Words& which) {
  const std::vector<Piece> pieces = musicAmong(chosen(catalogue, which));
  // Tunes come from the whole catalogue, not just the chosen pieces, so a single name is still
  // compared with all the music. The map is filled before the threads start, and they only read
  // it.
  std::map<std::string, Tune> tunes;
  for (const Piece& piece : musicAmong(catalogue.pieces())) {
    tunes.emplace(piece.name, Tune(std::get<Score>(piece.content)));
  }
  Words rows(pieces.size());
  forEach(pieces, [&](std::size_t i) {
    const Tune& tune = tunes.at(pieces[i].name);
    std::string nearest = "-";
    double likeness = 0;
    for (const auto& [name, other] : tunes) {
      // Both references point into the same map, so equal addresses mean the tune itself, which
      // would otherwise win. Ties stay with the first name in order, and "-" remains when nothing
      // is shared.
      const double now = &other == &tune ? 0 : tune.likenessTo(other);
      if (now <= likeness) continue;
      nearest = name;
      likeness = now;
    }
    const synth::Stereo sound = catalogue.render(pieces[i]);
    char text[200];
    std::snprintf(text, sizeof text, "%s\t%.0f\t%.0f\t%.1f\t%.1f\t%.1f\t%.0f\t%s\n", pieces[i].name.c_str(),
                  static_cast<double>(sound.size()) / synth::SampleRate, tune.freshSeconds(),
                  synth::integratedLoudness(sound), synth::widthOf(sound), synth::presenceOf(sound),
                  100 * likeness, nearest.c_str());
    rows[i] = text;
  });
  std::cout << "name\tsec\tnew\tLUFS\twidth\tclear\tlike%\tto\n";
  for (const std::string& row : rows) std::cout << row;
  return 0;
}

int readScores(const Catalogue& catalogue, const Words& which) {
  int status = 0;
  for (const Piece& piece : musicAmong(chosen(catalogue, which))) {
    const Score& score = std::get<Score>(piece.content);
    for (const std::string& mark : Tune(score).marks(score)) {
      std::cout << piece.name << ", " << mark << '\n';
      // A single mark is enough for status 1, as a complaint is in check().
      status = 1;
    }
  }
  return status;
}

int printBalance(const Catalogue& catalogue, const Words& which) {
  constexpr double Silence = -70;
  for (const Piece& piece : musicAmong(chosen(catalogue, which))) {
    const Score& score = std::get<Score>(piece.content);
    std::cout << piece.name;
    // Seven letters and the tab fit a column of eight.
    for (const Score::Passage& passage : score.passages()) std::cout << '\t' << passage.section.substr(0, 7);
    for (const Score::Part& part : score.parts()) {
      std::cout << '\n' << part.name;
      const std::vector<double> loudness = loudnessOf(part, score, catalogue.instruments());
      for (std::size_t i = 0; i < loudness.size(); ++i) {
        std::cout << '\t';
        // Cells follow the passages in the heading. One at -70 or below stays empty, but still
        // gets its star if the part has the tune there.
        if (loudness[i] > Silence) std::cout << std::lround(loudness[i]);
        if (score.passages()[i].tune == part.name) std::cout << '*';
      }
    }
    std::cout << "\n\n";
  }
  return 0;
}

// Returns the command's own status, or 2 for a command line that doesn't fit. The catalogue is
// built only once the command and its number of words are accepted.
int run(const Words& words) {
  const std::string command = words.empty() ? "" : words[0];
  if (command == "make" && words.size() >= 3) {
    return make(Catalogue(words[1]), words[2], Words(words.begin() + 3, words.end()));
  }
  if (command == "check" && words.size() == 2) return check(Catalogue(words[1]), words[1] + "/measured.tsv");
  static const std::map<std::string, int (*)(const Catalogue&, const Words&)> Reports = {
      {"measure", printMeasured}, {"tunes", printTunes}, {"read", readScores}, {"balance", printBalance}};
  const auto report = Reports.find(command);
  if (report != Reports.end() && words.size() >= 2) {
    return report->second(Catalogue(words[1]), Words(words.begin() + 2, words.end()));
  }
  std::cerr << "synth make SOUNDS FOLDER [WHICH...] | check SOUNDS\n"
               "      measure, tunes, read or balance SOUNDS [WHICH...]\n";
  return 2;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return run(Words(arguments + 1, arguments + count));
  } catch (const std::exception& error) {
    std::cerr << "synth: " << error.what() << '\n';
    return 1;
  }
}
