// pack sheet FOLDER|FILE.svg OUT WIDTH HEIGHT PIXELS_PER_UNIT
//     Draws all pictures of a folder, or all named groups of a file, on one sheet: OUT.png, described by
//     OUT.xml.
// pack picture FILE.svg OUT.png PIXELS_PER_UNIT
//     Draws one picture.
// pack blocks FILE.svg OUT.atf SIDE
//     Draws one opaque picture into a square of so many px, block-compressed.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <memory>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "BlockEncoder.h"
#include "RectanglePacker.h"
#include "SheetPicture.h"
#include "platform/display/PictureFile.h"

namespace {

// Clear px around a picture, so that its neighbours don't show at its edges when it is drawn smaller or
// turned: as many as the sheet has room for, since a small window shrinks the sheet and its rims to half.
constexpr int WidestRim = 4, NarrowestRim = 2;

struct Drawn {
  std::shared_ptr<Bitmap> bitmap;
  Rect ink;
  // What its own rim lacks of the clear px.
  int left = 0, top = 0, right = 0, bottom = 0;

  explicit Drawn(std::shared_ptr<Bitmap> picture)
      : bitmap(std::move(picture)), ink(bitmap->visibleBounds()) {}

  void keepClear(int rim) {
    const auto lacking = [rim](double clear) { return std::max(0, rim - static_cast<int>(clear)); };
    left = lacking(ink.x);
    top = lacking(ink.y);
    right = lacking(bitmap->width() - ink.right());
    bottom = lacking(bitmap->height() - ink.bottom());
  }
  PixelSize room() const { return {left + bitmap->width() + right, top + bitmap->height() + bottom}; }
};

std::vector<PixelPlace> findPlaces(std::vector<Drawn>& pictures, PixelSize sheet) {
  for (int rim = WidestRim; rim >= NarrowestRim; --rim) {
    std::vector<PixelSize> rooms;
    for (Drawn& picture : pictures) {
      picture.keepClear(rim);
      rooms.push_back(picture.room());
    }
    if (const auto places = packRectangles(rooms, sheet)) return *places;
  }
  double area = 0;
  for (const Drawn& picture : pictures)
    area += static_cast<double>(picture.room().width) * picture.room().height;
  throw std::runtime_error(std::to_string(pictures.size()) + " pictures fill " +
                           std::to_string(std::lround(area * 100 / sheet.width / sheet.height)) + " % of " +
                           std::to_string(sheet.width) + " x " + std::to_string(sheet.height) +
                           " px and can't be placed");
}

void packSheet(const std::string& source, const std::string& out, PixelSize sheet, double pixelsPerUnit) {
  const std::vector<SheetPicture> pictures = readPictures(source);
  std::vector<Drawn> drawn;
  for (const SheetPicture& picture : pictures) drawn.emplace_back(picture.draw(pixelsPerUnit));
  const std::vector<PixelPlace> places = findPlaces(drawn, sheet);

  Bitmap bitmap(sheet.width, sheet.height);
  pugi::xml_document description;
  pugi::xml_node root = description.append_child("TextureAtlas");
  root.append_attribute("imagePath") = (std::filesystem::path(out).filename().string() + ".png").c_str();
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    const Bitmap& picture = *drawn[i].bitmap;
    const int x = places[i].x + drawn[i].left, y = places[i].y + drawn[i].top;
    bitmap.copy(picture, {0, 0, static_cast<double>(picture.width()), static_cast<double>(picture.height())},
                {static_cast<double>(x), static_cast<double>(y)});

    pugi::xml_node entry = root.append_child("SubTexture");
    entry.append_attribute("name") = pictures[i].name.c_str();
    entry.append_attribute("x") = x;
    entry.append_attribute("y") = y;
    entry.append_attribute("width") = picture.width();
    entry.append_attribute("height") = picture.height();
    // What is left out of the frame at its left and top.
    entry.append_attribute("frameX") = -std::lround(pictures[i].area.x * pixelsPerUnit);
    entry.append_attribute("frameY") = -std::lround(pictures[i].area.y * pixelsPerUnit);
  }
  writePng(bitmap, out + ".png");
  if (!description.save_file((out + ".xml").c_str(), "  "))
    throw std::runtime_error(out + ".xml can't be written");
}

void packBlocks(const std::string& source, const std::string& out, int side) {
  const std::vector<std::uint8_t> bytes = encodeBlockTexture(*readPicture(source).drawStretched(side, side));
  std::ofstream file(out, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  if (!file.flush()) throw std::runtime_error(out + " can't be written");
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  try {
    if (arguments.size() == 6 && arguments[0] == "sheet") {
      packSheet(arguments[1], arguments[2], {std::stoi(arguments[3]), std::stoi(arguments[4])},
                std::stod(arguments[5]));
    } else if (arguments.size() == 4 && arguments[0] == "picture") {
      writePng(*readPicture(arguments[1]).draw(std::stod(arguments[3])), arguments[2]);
    } else if (arguments.size() == 4 && arguments[0] == "blocks") {
      packBlocks(arguments[1], arguments[2], std::stoi(arguments[3]));
    } else {
      std::fputs(
          "pack sheet FOLDER|FILE.svg OUT WIDTH HEIGHT PIXELS_PER_UNIT\n"
          "pack picture FILE.svg OUT.png PIXELS_PER_UNIT\n"
          "pack blocks FILE.svg OUT.atf SIDE\n",
          stderr);
      return 2;
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "pack: %s\n", error.what());
    return 1;
  }
  return 0;
}
