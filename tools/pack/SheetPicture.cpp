/*
 * Turns SVG art into pictures for a sheet and draws the chosen area of each into a bitmap. A
 * picture holds the art of a whole file together with the rectangle of it that counts, so a named
 * group keeps its siblings in the tree and only has them hidden. The readers fill in name, art and
 * area. The draw methods then move the corner of that area to the bitmap's origin and scale it,
 * evenly or to a given size.
 */
#include "SheetPicture.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <pugixml.hpp>
#include <stdexcept>

#include "platform/display/SvgValues.h"
#include "platform/display/SymbolLibrary.h"

namespace {

Rect readViewBox(const std::string& path) {
  pugi::xml_document document;
  document.load_file(path.c_str());
  const auto box = svgNumbers(document.document_element().attribute("viewBox").value());
  // Sizes of zero or less are refused because drawStretched divides by the width and height that
  // come from here.
  if (box.size() != 4 || box[2] <= 0 || box[3] <= 0) throw std::runtime_error(path + ": no viewBox");
  return {box[0], box[1], box[2], box[3]};
}

std::vector<SheetPicture> readNamedGroups(const std::string& path) {
  std::vector<SheetPicture> pictures;
  const SheetPicture whole = readPicture(path);
  for (int i = 0; i < whole.art->numChildren(); ++i) {
    // The art is read anew for each group, since the next lines change visibility in the tree
    // itself. With one shared tree, every picture would show what the last round left visible.
    SheetPicture picture = readPicture(path);
    const auto piece = picture.art->childAt(i);
    if (piece->name.empty()) continue;
    for (const auto& other : picture.art->children()) other->visible = other == piece;
    picture.name = piece->name;
    const Rect ink = piece->boundsIn(picture.art.get());
    // Rounds outwards to whole units, so no ink is cut: ink from x 10.3 to 20.6 gives left 10 and
    // width 21 - 10 = 11.
    const double left = std::floor(ink.x), top = std::floor(ink.y);
    picture.area = {left, top, std::ceil(ink.right()) - left, std::ceil(ink.bottom()) - top};
    pictures.push_back(std::move(picture));
  }
  return pictures;
}

}  // namespace

std::shared_ptr<Bitmap> SheetPicture::draw(double pixelsPerUnit) const {
  auto bitmap = std::make_shared<Bitmap>(static_cast<int>(std::ceil(area.width * pixelsPerUnit)),
                                         static_cast<int>(std::ceil(area.height * pixelsPerUnit)));
  // The move comes before the scaling because the area is in units. With area.x 10 and 2 px per
  // unit, art at x 15 goes to 5 and then to pixel 10.
  bitmap->draw(*art,
               Matrix::translation(-area.x, -area.y).then(Matrix::scaling(pixelsPerUnit, pixelsPerUnit)));
  return bitmap;
}

std::shared_ptr<Bitmap> SheetPicture::drawStretched(int width, int height) const {
  auto bitmap = std::make_shared<Bitmap>(width, height);
  const Matrix stretch = Matrix::scaling(width / area.width, height / area.height);
  bitmap->draw(*art, Matrix::translation(-area.x, -area.y).then(stretch));
  return bitmap;
}

SheetPicture readPicture(const std::string& path) {
  const Rect viewBox = readViewBox(path);
  const std::filesystem::path file(path);
  const auto neighbours =
      makeSymbolLibrary(file.parent_path().string());  // which the art may place in itself
  auto art = readSymbolFile(path, *neighbours);
  if (!art) throw std::runtime_error(path + " can't be read");
  return {file.stem().string(), std::move(art), viewBox};
}

std::vector<SheetPicture> readPictures(const std::string& folderOrFile) {
  std::vector<SheetPicture> pictures;
  if (!std::filesystem::is_directory(folderOrFile)) {
    pictures = readNamedGroups(folderOrFile);
  } else {
    for (const auto& entry : std::filesystem::directory_iterator(folderOrFile))
      if (entry.path().extension() == ".svg") pictures.push_back(readPicture(entry.path().string()));
    // The order of a directory_iterator is unspecified, so sorting keeps the result the same
    // between machines.
    std::sort(pictures.begin(), pictures.end(),
              [](const SheetPicture& a, const SheetPicture& b) { return a.name < b.name; });
  }
  if (pictures.empty()) throw std::runtime_error(folderOrFile + " holds no pictures");
  return pictures;
}
