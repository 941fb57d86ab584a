/*
 * Shows the movies of a library next to each other. The constructor searches the library for movie
 * names, for the last frame and for pictures that are referred to, and opens those through
 * openExhibit. build() then hands over each picture as a texture sheet of its own, after them the
 * library itself, and at last places the movies on the screen.
 */
#include "MovieExhibit.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>

#include "SceneExhibit.h"
#include "platform/core/Platform.h"
#include "platform/data/Files.h"
#include "platform/data/Json.h"
#include "renderer/elements/VortMovieLayered.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double PixelsPerUnit = 2;  // of the pictures

class MovieExhibit : public SceneExhibit {
 public:
  MovieExhibit(std::string file, Json library) : _file(std::move(file)), _library(std::move(library)) {
    for (const Json& movie : _library["movies"]) _names.push_back(movie.value("id", ""));
    // Needs the complete list of names, since a reference to a movie must not be taken for a
    // picture.
    readKeyframes(_library["movies"]);
    const int rate = std::max(_library.value("frameRate", 1), 1);
    // Converts library frames to 60 a second: 50 frames at a rate of 24 give 60 * 50 / 24 = 125.
    // Multiplying first matters with whole numbers, as 60 / 24 alone would be cut to 2. The rate
    // is kept at 1 or more, so there is no division by zero.
    _frameCount = std::max(60 * _libraryFrames / rate, 1);
  }

  int frameCount() const override { return _frameCount; }
  std::vector<std::string> files() const override {
    std::vector<std::string> files{_file};
    // The pictures' files count too, so that a change in the art also makes the movie worth
    // opening again.
    for (const auto& [name, picture] : _pictures) {
      const auto more = picture->files();
      files.insert(files.end(), more.begin(), more.end());
    }
    return files;
  }

 protected:
  void build(VortElementContainer& screen) override {
    for (const auto& [name, picture] : _pictures) {
      const auto bitmap = drawExhibit(*picture, PixelsPerUnit);
      const auto sheet = make<VortTextureAtlas>(make<BitmapTextureSource>(bitmap, PixelsPerUnit));
      sheet->addTexture(name, 0, 0, bitmap->width(), bitmap->height());
      VortMovieLayered::init(Json::object(), sheet);
    }
    const auto folder = std::filesystem::absolute(_file).parent_path();
    // The folder is captured by value because the function stays in use after build() has
    // returned. relative_path() takes off the root, so /a/b/c.png becomes a/b/c.png.
    MovieLibrary::fileUrl = [folder](const std::string& name) {
      return Platform::the().files->url(Files::Root::Package, (folder / name).relative_path().string());
    };
    VortMovieLayered::init(_library);

    for (std::size_t i = 0; i < _names.size(); ++i) {
      const auto movie = VortMovieLayered::buildMovie(_names[i]);
      if (!movie) continue;
      // Each name has a column of equal width with its movie in the middle: three movies stand at
      // 1/6, 3/6 and 5/6 of the width. A movie that can't be built leaves its column empty.
      movie->setX(area().width * (static_cast<double>(i) + 0.5) / static_cast<double>(_names.size()));
      movie->setY(area().height / 2);
      screen.addChild(movie);
    }
  }

 private:
  // Wherever they stand: the longest movie, and the pictures.
  void readKeyframes(const Json& from) {
    if (from.is_object()) {
      // A keyframe ends at index plus duration, so 10 and 5 reach frame 15. The greatest end in
      // the whole library sets the length.
      _libraryFrames = std::max(_libraryFrames, from.value("index", 0) + from.value("duration", 0));
      const std::string name = from.value("ref", "");
      const bool isMovie = std::find(_names.begin(), _names.end(), name) != _names.end();
      if (!name.empty() && !isMovie && !_pictures.contains(name)) addPicture(name);
    }
    if (!from.is_structured()) return;
    // Goes down through lists and objects alike, so keyframes are found at any depth.
    for (const Json& inner : from) readKeyframes(inner);
  }
  void addPicture(const std::string& name) {
    try {
      _pictures[name] = openExhibit(name);
    } catch (const std::runtime_error&) {
      _pictures.erase(name);  // the library may bring it; else the movie says what is missing
    }
  }

  std::string _file;
  Json _library;
  std::vector<std::string> _names;
  std::map<std::string, std::unique_ptr<Exhibit>> _pictures;
  int _libraryFrames = 0, _frameCount = 1;
};

}  // namespace

std::unique_ptr<Exhibit> openMovies(const std::string& file) {
  if (!file.ends_with(".json")) return nullptr;
  std::ifstream in(file, std::ios::binary);
  auto library = parseJson(std::string{std::istreambuf_iterator<char>(in), {}});
  // A .json file without movies throws instead of giving none, so openExhibit tries no further
  // opener.
  if (!library || !library->is_object() || !library->contains("movies"))
    throw std::runtime_error(file + " is no movie library");
  return std::make_unique<MovieExhibit>(file, std::move(*library));
}
