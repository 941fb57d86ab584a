// check_art ART PACKAGE
//     Compares the built package with what the program asks for by name (ART/names), and the authored
//     art with the rules of ART/README.md. Prints a line for each fault and fails when there is one. Nothing
//     else would tell: in the game a missing picture is simply not seen.
// check_art pages ART FOLDER
//     Draws the sample page of every language.

#include <cstdio>
#include <exception>
#include <fstream>
#include <string>
#include <vector>

#include "LetterCheck.h"
#include "Names.h"
#include "ParticleCheck.h"
#include "PictureCheck.h"
#include "SymbolCheck.h"
#include "platform/core/BackgroundWork.h"
#include "platform/data/Files.h"
#include "platform/sound/SoundFile.h"

namespace {

void checkSounds(const Names& names, const std::string& package, Faults& faults) {
  const auto files = makeFiles(package, package, std::make_shared<BackgroundWork>());
  for (const std::string name : names["sounds"])
    if (!readPackagedSound(*files, name)) faults.push_back("sounds: " + name + " is missing");
}

void checkTotalSize(const std::string& package, Faults& faults) {
  constexpr double LimitMb = 65;
  double bytes = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(package))
    if (entry.is_regular_file()) bytes += static_cast<double>(entry.file_size());
  std::printf("The package holds %.1f MB.\n", bytes / 1e6);
  if (bytes > LimitMb * 1e6) faults.push_back("The package must stay below 65 MB");
}

int check(const std::string& art, const std::string& package) {
  const Names names = readNames(art + "/names");
  Faults faults;
  checkPictures(names, package, faults);
  checkSymbols(names, package + "/symbols", faults);
  checkParticles(names, package, faults);
  checkSounds(names, package, faults);
  checkLetters(art + "/letters.json", faults);
  checkTotalSize(package, faults);
  for (const std::string& fault : faults) std::puts(fault.c_str());
  return faults.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  try {
    if (arguments.size() == 2) return check(arguments[0], arguments[1]);
    if (arguments.size() == 3 && arguments[0] == "pages") {
      drawLetterPages(arguments[1] + "/letters.json", arguments[2]);
      return 0;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "check_art: %s\n", error.what());
    return 1;
  }
  std::fputs("check_art ART PACKAGE\ncheck_art pages ART FOLDER\n", stderr);
  return 2;
}
