/*
 * Finds what a word from the user stands for and draws it. openExhibit turns the word into a path
 * where it can and then asks the openers in turn; the first that gives an exhibit wins, while one
 * that throws ends the search. drawExhibit makes a bitmap to fit and lets the exhibit paint
 * itself.
 */
#include "Exhibit.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <stdexcept>

#include "FontExhibit.h"
#include "MovieExhibit.h"
#include "ParticleExhibit.h"
#include "PictureExhibit.h"
#include "SymbolExhibit.h"

namespace {

// Each gives none for what is not its own.
constexpr std::unique_ptr<Exhibit> (*Openers[])(const std::string&) = {openFont, openSymbol, openParticles,
                                                                       openMovies, openPicture};

// A name stands for the file of that name below art/ or data/.
std::string findFile(const std::string& what) {
  if (std::filesystem::exists(what)) return what;
  for (const char* const folder : {ART_FOLDER, DATA_FOLDER})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
      if (entry.is_regular_file() && (entry.path().stem() == what || entry.path().filename() == what))
        return entry.path().string();
  // A word without a file is passed on as it is, because openFont compares it with the names of
  // fonts.
  return what;
}

}  // namespace

std::unique_ptr<Exhibit> openExhibit(const std::string& what) {
  const std::string file = findFile(what);
  for (const auto open : Openers)
    if (auto exhibit = open(file)) return exhibit;
  throw std::runtime_error("There is nothing to show for " + what);
}

std::shared_ptr<Bitmap> drawExhibit(Exhibit& exhibit, double pixelsPerUnit, std::uint32_t ground) {
  const auto side = [&](double units) {
    // Rounds up, so 10.2 units at 2 px per unit give 21 px. An empty area still gets 1 px, and a
    // huge one is cut at MaxSize.
    return std::clamp(static_cast<int>(std::ceil(units * pixelsPerUnit)), 1, Bitmap::MaxSize);
  };
  auto bitmap =
      std::make_shared<Bitmap>(side(exhibit.area().width), side(exhibit.area().height), true, ground);
  exhibit.draw(*bitmap, pixelsPerUnit);
  return bitmap;
}
