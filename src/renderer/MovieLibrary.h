#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/JsonFwd.h"

class VortTexture;
class VortTextureAtlas;

// What a layer of a movie shows from one frame on, and how it gets from there to the next keyframe.
struct MovieKeyframe {
  int index = 0;       // its first frame
  int duration = 0;    // frames
  std::string symbol;  // a picture or a movie; empty: nothing
  double x = 0, y = 0;
  double scaleX = 1, scaleY = 1;
  double skewX = 0, skewY = 0;  // radians
  double alpha = 1;
  double pivotX = 0, pivotY = 0;
  double ease = 0;  // 0: even; to -1: fast at first; to 1: slow at first
  bool tweened = true;
};

struct MovieData {
  struct Layer {
    std::string name;
    std::vector<MovieKeyframe> keyframes;  // one at least
  };
  std::string id;
  int frameRate = 0;
  std::vector<Layer> layers;  // the first lies at the bottom
};

// All pictures and movies that layered movies are made of, by name, for the whole run. A later one of a name
// takes the place of the earlier.
class MovieLibrary {
 public:
  MovieLibrary() = delete;

  struct Symbol {
    std::shared_ptr<VortTexture> picture;
    std::shared_ptr<const MovieData> movie;  // one of the two
  };

  // Adds the movies of a library file. Their pictures are those of the sheet or, without one, of the image
  // files that the library names. What can't be read is reported on the debug output and left out.
  static void add(const Json& library, const std::shared_ptr<VortTextureAtlas>& atlas);
  static const Symbol* find(std::string_view name);

  // Where an image file lies ("textures/..."); the application knows it.
  static inline std::function<std::string(const std::string& file)> fileUrl = [](const std::string& f) {
    return f;
  };
};
