// layouts make FIGURES FOLDER
//     Writes every figure of the catalogue in FIGURES as a layout document into FOLDER.
// layouts faults FIGURES
//     Prints where they break the rules of sight.
// layouts sheet FIGURES TEXTURES FOLDER
//     Draws them all on contact sheets, with the cards of the built package's TEXTURES.

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "Catalogue.h"
#include "ContactSheet.h"
#include "Tableau.h"

namespace {

void makeLayouts(const std::vector<Figure>& figures, const std::string& folder) {
  std::filesystem::create_directories(folder);
  for (const Figure& figure : figures) {
    char name[32];
    std::snprintf(name, sizeof name, "/Tarvo%03d_layout.json", figure.id);
    std::ofstream file(folder + name);
    file << toDocument(figure);
    if (!file.flush()) throw std::runtime_error("can't write " + folder + name);
  }
  std::printf("%d layouts\n", static_cast<int>(figures.size()));
}

bool printFaults(const std::vector<Figure>& figures) {
  bool isSound = true;
  for (const Figure& figure : figures) {
    for (const std::string& fault : faultsOf(figure)) {
      std::printf("%d %s: %s\n", figure.id, figure.name.c_str(), fault.c_str());
      isSound = false;
    }
  }
  return isSound;
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  try {
    if (arguments.size() == 3 && arguments[0] == "make") {
      makeLayouts(readCatalogue(arguments[1]), arguments[2]);
      return 0;
    }
    if (arguments.size() == 2 && arguments[0] == "faults")
      return printFaults(readCatalogue(arguments[1])) ? 0 : 1;
    if (arguments.size() == 4 && arguments[0] == "sheet") {
      std::filesystem::create_directories(arguments[3]);
      drawContactSheets(readCatalogue(arguments[1]), arguments[2], arguments[3]);
      return 0;
    }
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "layouts: %s\n", fault.what());
    return 1;
  }
  std::fputs("layouts make FIGURES FOLDER | faults FIGURES | sheet FIGURES TEXTURES FOLDER\n", stderr);
  return 2;
}
