/*
 * Turns a course description into a course with its sceneries, music, map and texts. Required
 * fields that lack and sizes out of range throw, while optional ones fall back to defaults. The
 * holes are not read here: they come later through addHole, which keeps them sorted by id without
 * duplicates. The lookup by index and the choice of a scenery for a hole both rely on that order.
 */
#include "game/hole/courses/CourseDescriptor.h"

#include <algorithm>
#include <stdexcept>

#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/assets/GameBackground.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int LargestPicture = 16384;  // px

int sizeOf(const ValueMap& picture, std::string_view side, int fallback = 0) {
  // A side that is absent takes the fallback. The default fallback of 0 fails the range check
  // below, which is what makes a side required.
  const int pixels = picture.contains(side) ? picture[side].integer() : fallback;
  if (pixels < 1 || pixels > LargestPicture) throw std::runtime_error("a picture without a proper size");
  return pixels;
}

std::string requiredText(const ValueMap& obj, std::string_view key) {
  if (obj[key].text().empty()) throw std::runtime_error("a course without " + std::string(key));
  return obj[key].text();
}

// The pieces before a scenery are as fine as the scenery itself, or `pixel_density` times finer.
std::shared_ptr<VortTextureAtlas> readForeground(const ValueMap& foreground, double backgroundHeight) {
  const std::string& texture = foreground["texture"].text();
  if (texture.empty()) return nullptr;
  // The factor that fits the background to the height of the display. A background 1536 high on a
  // display of 768 gives 0.5, which doubles the density of the pieces.
  const double scale = Platform::the().display->height() / backgroundHeight;
  const double density = VortUtils::ScreenPixelDensity * foreground["pixel_density"].number(1) / scale;
  return Textures::addAtlasFromFile(texture, sizeOf(foreground, "width"), sizeOf(foreground, "height"),
                                    {.pixelDensity = density});
}

TextAlign alignOf(std::string_view name) {
  if (name == "center") return TextAlign::Center;
  return name == "right" ? TextAlign::Right : TextAlign::Left;
}

}  // namespace

std::shared_ptr<CourseDescriptor> CourseDescriptor::buildFromJSON(const ValueMap& obj) {
  const auto course = std::make_shared<CourseDescriptor>();
  course->_id = obj["id"].integer();
  if (course->_id <= 0) throw std::runtime_error("a course without id");
  const std::string nameKey = requiredText(obj, "name");
  course->_isTournament = obj["tournament"].boolean();
  course->readSceneries(obj);
  // The sound is delivered to a callback, whose shared pointer keeps the course alive until then.
  // Before that, music() is empty.
  GameAssets::getSoundAsset(requiredText(obj, "music"),
                            [course](const std::shared_ptr<SoundSource>& music) { course->_music = music; });
  if (obj.contains("map")) course->readMap(obj["map"].map());
  // Registered after the sceneries, the music key and the map have been read, so a description
  // that throws in one of them leaves no course behind.
  MapCourses::addCourse(course);

  for (const auto& [locale, texts] : obj["strings"].map()) {
    for (const auto& [key, text] : texts.map()) LocalizedStrings::addString(locale, key, text.text());
  }
  // Looked up after the course's own strings have been added, because the key of its name may be
  // among them.
  course->_name = L[nameKey];
  return course;
}

void CourseDescriptor::readSceneries(const ValueMap& obj) {
  // A description without a list of backgrounds is treated as a list of one, made from its own
  // background and foreground.
  ValueMap only;
  only["background"] = obj["background"];
  only["foreground"] = obj["foreground"];
  const ValueList sceneries = obj.contains("backgrounds") ? obj["backgrounds"].list() : ValueList{only};

  // Both carry over from one scenery to the next: a scenery without a texture of its own reuses
  // the last picture, and its foreground is scaled by that picture's height.
  std::shared_ptr<VortTexture> picture;
  double height = Platform::the().display->height();  // of a scenery without a picture
  for (const Value& scenery : sceneries) {
    const ValueMap& background = scenery.map()["background"].map();
    const ValueMap& foreground = scenery.map()["foreground"].map();
    if (const std::string& texture = background["texture"].text(); !texture.empty()) {
      height = sizeOf(background, "height");
      picture =
          Textures::addBackgroundTexture(texture, sizeOf(background, "width"), static_cast<int>(height));
    }
    _sceneries.push_back(std::make_shared<GameBackground>(picture, readForeground(foreground, height),
                                                          foreground["elements"].list(),
                                                          foreground["store"].text()));
  }
}

void CourseDescriptor::readMap(const ValueMap& map) {
  constexpr int MapSize = 840, PictureSize = 1024, LowResSize = 512;
  const Point oddBanner{-3, 375}, evenBanner{590, 375};
  _mapWidth = sizeOf(map, "width", MapSize);
  _mapHeight = sizeOf(map, "height", MapSize);
  const double density = map["pixel_density"].number(1);
  // Put as a negation so that NaN is refused along with zero and negative values.
  if (!(density > 0)) throw std::runtime_error("a map without a proper pixel density");
  _mapTextureAtlas =
      Textures::addAtlasFromFile(requiredText(map, "texture"), sizeOf(map, "texture_width", PictureSize),
                                 sizeOf(map, "texture_height", PictureSize), {.pixelDensity = density});
  _sortVal = map["sortval"].number();
  // Zero counts as not given, and the course then takes its place by its id.
  if (_sortVal == 0) _sortVal = _id;

  _lowResMapWidth = sizeOf(map, "lowresWidth", LowResSize);
  _lowResMapHeight = sizeOf(map, "lowresHeight", LowResSize);
  if (const std::string& lowRes = map["lowres"].text(); !lowRes.empty()) {
    const auto texture =
        Textures::addTextureFromFile(lowRes, _lowResMapWidth, _lowResMapHeight, {.compressed = true});
    _mapLowResTexture = std::static_pointer_cast<VortTextureAtlas>(texture->Atlas.shared_from_this());
  }
  const ValueList& banner = map["banner_loc"].list();
  // Without exactly two coordinates the side follows from the id: course 3 gets {-3, 375} and
  // course 4 gets {590, 375}.
  _mapBannerLocation = banner.size() == 2 ? Point{banner[0].number(), banner[1].number()}
                       : _id % 2 == 1     ? oddBanner
                                          : evenBanner;
  _mapText = map["text"].list();
}

// Makes new elements on each call from the stored entries, so callers don't share them.
std::vector<std::shared_ptr<VortTextRendered>> CourseDescriptor::buildMapText() const {
  std::vector<std::shared_ptr<VortTextRendered>> texts;
  for (const Value& item : _mapText) {
    const ValueMap& entry = item.map();
    const int style = entry["style"].integer();
    const double size = entry["size"].number();
    const auto text = make<VortTextRendered>(
        entry["width"].integer(), entry["height"].integer(), L[entry["string"].text()],
        TextStyles::getTextFormat(style, size, alignOf(entry["align"].text())), entry["multiline"].boolean());
    text->setFilters(TextStyles::getTextFilters(style, size));
    text->setX(entry["x"].number());
    text->setY(entry["y"].number());
    texts.push_back(text);
  }
  return texts;
}

void CourseDescriptor::addHole(const std::shared_ptr<HoleDescriptor>& hole) {
  // Removing comes before the search, as it would invalidate the iterator found. With holes 1, 2
  // and 5, a hole 4 goes in before 5, a new hole 2 replaces the old one, and a hole 6 finds no
  // greater id and is appended.
  std::erase_if(_holes, [&](const auto& other) { return other->id == hole->id; });
  const auto next =
      std::find_if(_holes.begin(), _holes.end(), [&](const auto& other) { return other->id > hole->id; });
  _holes.insert(next, hole);
}

std::shared_ptr<HoleDescriptor> CourseDescriptor::getHole(int holeId) const {
  const auto found =
      std::find_if(_holes.begin(), _holes.end(), [&](const auto& hole) { return hole->id == holeId; });
  return found != _holes.end() ? *found : nullptr;
}

std::shared_ptr<HoleDescriptor> CourseDescriptor::getHoleByIndex(int index) const {
  // The sign is checked before the cast, which would turn -1 into a huge index.
  return index >= 0 && index < static_cast<int>(_holes.size()) ? _holes[static_cast<std::size_t>(index)]
                                                               : nullptr;
}

std::shared_ptr<GameBackground> CourseDescriptor::background() const {
  return _sceneries.empty() ? nullptr : _sceneries.front();
}

std::shared_ptr<GameBackground> CourseDescriptor::getBackgroundForHole(int holeId) const {
  if (_sceneries.size() < 2 || _holes.empty()) return background();
  const int first = _holes.front()->id, span = _holes.back()->id - first;
  // A single hole spans no ids, and the division below would be by zero.
  if (span == 0) return background();
  const int count = static_cast<int>(_sceneries.size());
  // Shares out the range of ids, not the number of holes. With 3 sceneries and holes 1 to 31, hole
  // 11 gives 3 * 10 / 30 = 1, the second scenery. Hole 31 gives 3, one past the end, which the
  // clamp brings back to 2.
  const auto index = static_cast<std::int64_t>(count) * (holeId - first) / span;
  return _sceneries[static_cast<std::size_t>(std::clamp<std::int64_t>(index, 0, count - 1))];
}
