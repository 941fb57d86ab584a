// layouts make FIGURES TEXTURES FOLDER
//     Writes every figure of the catalogue in FIGURES as a layout document into FOLDER. Fails when a critter
//     or hazard that a tableau may hold has no picture among the cards of the built package's TEXTURES.
// layouts faults FIGURES
//     Prints where they break the rules of sight.
// layouts sheet FIGURES TEXTURES FOLDER
//     Draws them all on contact sheets, with the same cards.

#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>
#include <vector>

#include "Catalogue.h"
#include "ContactSheet.h"
#include "Tableau.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"

namespace {

void checkPictures(const std::string& textures) {
  pugi::xml_document cards;
  if (!cards.load_file((textures + "/PCCards.xml").c_str()))
    throw std::runtime_error("no cards in " + textures);
  const auto check = [&cards](const std::string& owner, const std::string& picture) {
    if (!cards.document_element().find_child_by_attribute("SubTexture", "name", picture.c_str()))
      throw std::runtime_error(owner + " has no picture: art/sheets/Cards/" + picture + ".svg is missing");
  };
  for (const CritterTraits& critter : AllCritters)
    check(std::string("the critter ") + critter.name, critter.face);
  for (const HazardTraits& hazard : AllHazards)
    check(std::string("the hazard ") + hazard.name, hazard.picture);
}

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
    if (arguments.size() == 4 && arguments[0] == "make") {
      checkPictures(arguments[2]);
      makeLayouts(readCatalogue(arguments[1]), arguments[3]);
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
  std::fputs("layouts make FIGURES TEXTURES FOLDER | faults FIGURES | sheet FIGURES TEXTURES FOLDER\n",
             stderr);
  return 2;
}
