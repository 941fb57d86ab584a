// Makes the game's sounds.
//
//   synth make SOUNDS FOLDER [WHICH...]   renders into a folder
//   synth measure SOUNDS [WHICH...]       prints a table of lengths, levels and colours
//   synth check SOUNDS                    compares them with SOUNDS/measured.tsv
//
// SOUNDS is the folder that holds recipes/ and scores/. WHICH is a sound's name, or the file that
// describes several ("cards.json"); without it, all.
#include <algorithm>
#include <atomic>
#include <exception>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <stdexcept>
#include <thread>

#include "synth/Catalogue.h"
#include "synth/Measure.h"

namespace {

using synth::Catalogue;
using synth::Measured;
using synth::Piece;
using Words = std::vector<std::string>;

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
  std::atomic<std::size_t> next = 0;
  const std::size_t processors = std::max(1u, std::thread::hardware_concurrency());
  const std::size_t count = std::min(processors, pieces.size());
  std::vector<std::exception_ptr> errors(count);
  std::vector<std::thread> workers;
  for (std::exception_ptr& error : errors) {
    workers.emplace_back([&] {
      try {
        for (std::size_t i = next++; i < pieces.size(); i = next++) work(i);
      } catch (...) {
        error = std::current_exception();
        next = pieces.size();
      }
    });
  }
  for (std::thread& worker : workers) worker.join();
  for (const std::exception_ptr& error : errors) {
    if (error) std::rethrow_exception(error);
  }
}

int make(const Catalogue& catalogue, const std::string& folder, const Words& which) {
  const std::vector<Piece> pieces = chosen(catalogue, which);
  std::filesystem::create_directories(folder);
  forEach(pieces, [&](std::size_t i) {
    const std::string path = folder + "/" + pieces[i].name;
    const synth::Format format = pieces[i].format();
    writeSound(path + extensionOf(format), catalogue.render(pieces[i]), format);
    // The game takes the first ending that it finds: one of a former format must not stay.
    for (const synth::Format other : {synth::Format::Flac, synth::Format::Ogg, synth::Format::Mp3}) {
      if (other != format) std::filesystem::remove(path + extensionOf(other));
    }
  });
  return 0;
}

std::vector<Measured> measured(const Catalogue& catalogue, const Words& which) {
  const std::vector<Piece> pieces = chosen(catalogue, which);
  std::vector<Measured> rows(pieces.size());
  forEach(pieces, [&](std::size_t i) {
    rows[i] = synth::measure(pieces[i].name, catalogue.render(pieces[i]), pieces[i].endless());
  });
  return rows;
}

int check(const Catalogue& catalogue, const std::string& yardstick) {
  std::ifstream file(yardstick);
  if (!file) throw std::runtime_error("can't read " + yardstick);
  const std::string table((std::istreambuf_iterator<char>(file)), std::istreambuf_iterator<char>());
  const Words complaints = synth::compare(measured(catalogue, {}), synth::readTable(table));
  for (const std::string& complaint : complaints) std::cerr << complaint << '\n';
  if (complaints.empty()) return 0;
  std::cerr << "Where this is meant: synth measure SOUNDS > SOUNDS/measured.tsv\n";
  return 1;
}

int run(const Words& words) {
  const std::string command = words.empty() ? "" : words[0];
  if (command == "make" && words.size() >= 3) {
    return make(Catalogue(words[1]), words[2], Words(words.begin() + 3, words.end()));
  }
  if (command == "measure" && words.size() >= 2) {
    std::cout << tableOf(measured(Catalogue(words[1]), Words(words.begin() + 2, words.end())));
    return 0;
  }
  if (command == "check" && words.size() == 2) return check(Catalogue(words[1]), words[1] + "/measured.tsv");
  std::cerr << "synth make SOUNDS FOLDER [WHICH...] | measure SOUNDS [WHICH...] | check SOUNDS\n";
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
