/*
 * Fills one table, shared by the whole program, that maps a symbol's name to either a texture or a
 * movie. `add` enters the textures first, from a given atlas or from the image files the library
 * lists, and then the movies; `find` looks names up. A name entered again replaces the earlier
 * symbol. Entries are read one by one, and a broken one is reported and skipped.
 */
#include "renderer/MovieLibrary.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/core/DebugOutput.h"
#include "platform/data/Json.h"
#include "renderer/texture/FileTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double UnitsPerFileUnit = 0.5;  // of places and pivots

std::map<std::string, MovieLibrary::Symbol, std::less<>>& symbols() {
  // `std::less<>` lets `find` search by `string_view` without making a string. Entries of a map
  // don't move, so a pointer from `find` survives later additions, though its symbol may be
  // replaced.
  static std::map<std::string, MovieLibrary::Symbol, std::less<>> symbols;
  return symbols;
}

void readPair(const Json& from, const char* key, double factor, double& x, double& y) {
  // A missing key leaves `x` and `y` at their defaults; a pair that is too short throws. With a
  // factor of 0.5 the pair 10, 20 becomes 5, 10.
  const auto pair = from.find(key);
  if (pair == from.end()) return;
  x = pair->at(0).get<double>() * factor;
  y = pair->at(1).get<double>() * factor;
}

MovieKeyframe readKeyframe(const Json& from) {
  MovieKeyframe keyframe;
  // Index and duration are required and throw when missing; the other values have defaults.
  keyframe.index = from.at("index").get<int>();
  keyframe.duration = from.at("duration").get<int>();
  keyframe.symbol = from.value("ref", "");
  readPair(from, "loc", UnitsPerFileUnit, keyframe.x, keyframe.y);
  readPair(from, "scale", 1, keyframe.scaleX, keyframe.scaleY);
  readPair(from, "skew", 1, keyframe.skewX, keyframe.skewY);
  readPair(from, "pivot", UnitsPerFileUnit, keyframe.pivotX, keyframe.pivotY);
  keyframe.alpha = from.value("alpha", keyframe.alpha);
  keyframe.ease = from.value("ease", keyframe.ease);
  keyframe.tweened = from.value("tweened", keyframe.tweened);
  return keyframe;
}

void addMovie(const Json& from, int frameRate) {
  const auto movie = std::make_shared<MovieData>();
  movie->id = from.at("id").get<std::string>();
  movie->frameRate = std::max(frameRate, 0);
  for (const Json& layerFrom : from.at("layers")) {
    MovieData::Layer layer{layerFrom.value("name", ""), {}};
    for (const Json& keyframe : layerFrom.at("keyframes")) layer.keyframes.push_back(readKeyframe(keyframe));
    // One empty layer rejects the whole movie.
    if (layer.keyframes.empty()) throw std::runtime_error("layer " + layer.name + " has no keyframes");
    movie->layers.push_back(std::move(layer));
  }
  // Entered last, so an error further up leaves no half-read movie in the table.
  symbols()[movie->id] = {nullptr, movie};
}

void addImageFile(const Json& from, double pixelDensity) {
  const Json& size = from.at("size");
  const auto source =
      make<FileTextureSource>(MovieLibrary::fileUrl("textures/" + from.at("file").get<std::string>()),
                              size.at(0).get<int>(), size.at(1).get<int>(), true, pixelDensity);
  // One atlas for all textures of the file.
  const auto atlas = make<VortTextureAtlas>(source);
  for (const Json& texture : from.at("textures")) {
    const auto name = texture.at("symbol").get<std::string>();
    const auto rect = texture.at("rect").get<std::vector<int>>();
    // Entered one at a time: if a later texture is broken, those before it stay. The rectangle
    // needs four numbers, or `at` throws.
    symbols()[name] = {atlas->addTexture(name, rect.at(0), rect.at(1), rect.at(2), rect.at(3)), nullptr};
  }
}

// One broken entry doesn't spoil the others.
template <class Read>
void readEach(const Json& list, Read read) {
  for (const Json& entry : list) {
    // The `try` is inside the loop, so the next entry is still read. Where calls are nested, a
    // broken image costs that image, and a group without its scale factor costs the group.
    try {
      read(entry);
    } catch (const std::exception& error) {
      debugOutput(std::string("error in movie library: ") + error.what());
    }
  }
}

}  // namespace

void MovieLibrary::add(const Json& library, const std::shared_ptr<VortTextureAtlas>& atlas) {
  // A library that is no object, or lacks the key, counts as an empty list.
  const auto list = [](const Json& from, const char* key) {
    return from.is_object() ? from.value(key, Json::array()) : Json::array();
  };
  // With an atlas its textures are entered under their own names, and the library's image files
  // are ignored. Without one the condition ends the loop at once.
  for (int i = 0; atlas && i < atlas->numTextures(); ++i) {
    const auto texture = atlas->textureAt(i);
    symbols()[texture->Name] = {texture, nullptr};
  }
  if (!atlas) {
    readEach(list(library, "textureGroups"), [&](const Json& group) {
      const double pixelDensity = group.at("scaleFactor").get<double>();
      readEach(group.at("atlases"), [&](const Json& image) { addImageFile(image, pixelDensity); });
    });
  }
  // The frame rate is read for each movie inside `readEach`: if it is missing, each movie is
  // reported as broken but the textures stay.
  readEach(list(library, "movies"),
           [&](const Json& movie) { addMovie(movie, library.at("frameRate").get<int>()); });
}

// Answers null for an unknown name.
const MovieLibrary::Symbol* MovieLibrary::find(std::string_view name) {
  const auto found = symbols().find(name);
  return found == symbols().end() ? nullptr : &found->second;
}
