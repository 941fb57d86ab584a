/*
 * Compares the built sheets, single pictures and course scenery with what the names ask for. For a
 * sheet, the picture is decoded first, then its XML description is read and each wanted name is
 * looked up in it, measured and tested for clear edges. Names that are found are struck off, so
 * what remains at the end was not asked for. A null bitmap stands for a missing picture and ends
 * the check of that sheet or course, while the others still run.
 */
#include "PictureCheck.h"

#include <array>
#include <fstream>
#include <iterator>
#include <map>
#include <memory>
#include <pugixml.hpp>

#include "platform/display/Bitmap.h"

namespace {

constexpr int ClearRimPx = 2;               // of other pictures, or they show at this one's edge
constexpr double WidestScreenUnits = 1707;  // 20:9

struct Entry {
  Rect area;  // px of the sheet
  int frameX = 0, frameY = 0;
};

std::shared_ptr<Bitmap> readPng(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  // A file that can't be opened leaves this empty, so the decoder gets no bytes.
  const std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
  return decodePicture({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
}

std::map<std::string, Entry> readDescription(const std::string& path) {
  pugi::xml_document document;
  // The result isn't needed: a description that is missing or unreadable gives no entries, and the
  // callers then report the pieces they look for as missing.
  document.load_file(path.c_str());
  std::map<std::string, Entry> entries;
  for (const pugi::xml_node& node : document.document_element().children("SubTexture")) {
    const auto number = [&](const char* name) { return node.attribute(name).as_int(); };
    entries[node.attribute("name").value()] = {
        {double(number("x")), double(number("y")), double(number("width")), double(number("height"))},
        number("frameX"),
        number("frameY")};
  }
  return entries;
}

// Clear means that alpha, the top 8 bits of a pixel, is 0 throughout. The area is cut to the sheet
// first, so a rim that hangs over the sheet's edge reads no pixels there and counts as clear.
bool isClear(const Bitmap& sheet, const Rect& area) {
  const Rect inside = area.intersection({0, 0, double(sheet.width()), double(sheet.height())});
  for (int y = int(inside.y); y < int(inside.bottom()); ++y)
    for (int x = int(inside.x); x < int(inside.right()); ++x)
      if (sheet.pixel(x, y) >> 24) return false;
  return true;
}

bool rimIsClear(const Bitmap& sheet, const Rect& a) {
  const double rim = ClearRimPx;
  // The strips above and below include the corners. For a picture at 10, 10 of 20 x 30 px they are
  // 24 x 2 px at 8, 8 and at 8, 40; those at the sides are 2 x 30 px.
  return isClear(sheet, {a.x - rim, a.y - rim, a.width + 2 * rim, rim}) &&
         isClear(sheet, {a.x - rim, a.bottom(), a.width + 2 * rim, rim}) &&
         isClear(sheet, {a.x - rim, a.y, rim, a.height}) && isClear(sheet, {a.right(), a.y, rim, a.height});
}

void checkSize(const std::string& file, const std::shared_ptr<Bitmap>& bitmap, Size size, Faults& faults) {
  if (!bitmap) {
    faults.push_back(file + " is missing");
  } else if (const Size real{bitmap->width(), bitmap->height()}; real != size) {
    faults.push_back(file + " is " + toText(real) + " px, must be " + toText(size));
  }
}

void checkSheet(const std::string& name, const Names& sheet, const std::string& path, Faults& faults) {
  const auto bitmap = readPng(path + ".png");
  checkSize(name + ".png", bitmap, parseSize(sheet["sheet"]), faults);
  if (!bitmap) return;

  auto entries = readDescription(path + ".xml");
  const double pixelsPerUnit = sheet["pixelsPerUnit"];
  for (const auto& [size, pictures] : sheet["pictures"].items()) {
    for (const std::string& picture : expandNames(pictures)) {
      const auto found = entries.find(picture);
      const std::string subject = name + ": " + picture;
      if (found == entries.end()) {
        faults.push_back(subject + " is missing");
        continue;
      }
      const auto& [area, frameX, frameY] = found->second;
      // Fractions are dropped: at 2 px a unit, both 184 and 185 px are 92 units.
      const Size units{int(area.width / pixelsPerUnit), int(area.height / pixelsPerUnit)};
      // The key of the group is either a size or the words "any size", which must be ruled out
      // before parseSize sees them, as it would throw.
      if (size != "any size" && units != parseSize(size))
        faults.push_back(subject + " is " + toText(units) + ", must be " + size);
      // Zero and negative offsets pass: the frame may begin left of the area or above it, but not
      // inside it.
      if (frameX > 0 || frameY > 0) faults.push_back(subject + " begins outside its frame");
      if (isClear(*bitmap, area)) faults.push_back(subject + " is empty");
      if (!rimIsClear(*bitmap, area)) faults.push_back(subject + " has a neighbour's colours at its edge");
      // Must come last, as area and the offsets refer into this entry. A name that is asked for
      // twice is reported as missing the second time.
      entries.erase(found);
    }
  }
  for (const auto& [picture, entry] : entries)
    faults.push_back(name + ": nobody asks for " + picture + " (misspelled, or new in art/names?)");
}

void checkCourse(const std::string& course, const std::string& folder, Faults& faults) {
  const auto background = readPng(folder + "/background.png");
  if (!background) {
    faults.push_back(course + "/background.png is missing");
    return;
  }
  // Whole numbers compare the shape with 15:9 without rounding: 1280 x 768 just passes, 1279 x 768
  // doesn't. Opacity is judged by the top left pixel.
  if (background->pixel(0, 0) >> 24 != 255 || background->width() * 9 < background->height() * 15)
    faults.push_back(course + "/background.png must be opaque and cover a wide screen");

  constexpr double ScreenHeightUnits = 768;
  // The background's height sets the scale for the foreground too: 1536 px make 2 px a unit, so
  // the strip must be at least 3414 px wide.
  const double pixelsPerUnit = background->height() / ScreenHeightUnits;
  const auto pieces = readDescription(folder + "/foreground.xml");
  const auto strip = pieces.find("foreground");
  if (strip == pieces.end()) {
    faults.push_back(course + "/foreground.svg has no piece named foreground");
  } else if (strip->second.area.width < WidestScreenUnits * pixelsPerUnit) {
    faults.push_back(course + ": foreground is narrower than the widest screen");
  }
}

}  // namespace

// The three keys must be there, even with nothing in them, because operator[] doesn't add keys to
// a const value.
void checkPictures(const Names& names, const std::string& package, Faults& faults) {
  for (const auto& [name, sheet] : names["sheets"].items())
    checkSheet(name, sheet, package + "/textures/" + name, faults);
  for (const auto& [file, size] : names["pictures"].items())
    checkSize(file, readPng(package + "/" + file), parseSize(size), faults);
  for (const std::string course : names["courses"])
    checkCourse(course, package + "/textures/" + course, faults);
}
