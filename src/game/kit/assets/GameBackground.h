#pragma once

#include <memory>
#include <string>

#include "platform/data/Value.h"

class VortTexture;
class VortTextureAtlas;

// The scenery of a course: its picture, and the pieces that stand before it. Course descriptions build these
// records; Background shows them.
//
// A piece is a map with "name" (in the foreground's sheet), "align" ("left" and "right" stick to that side of
// the display), "scale" and "offset" ([x, y]), "rotation" (degrees) and "tint" (0xRRGGBB); all but the name
// may lack.
class GameBackground {
 public:
  explicit GameBackground(std::shared_ptr<VortTexture> backgroundTexture,
                          std::shared_ptr<VortTextureAtlas> foregroundAtlas = nullptr,
                          ValueList foregroundElements = {}, const std::string& storeForegroundName = "")
      : backgroundTexture(std::move(backgroundTexture)),
        foregroundAtlas(std::move(foregroundAtlas)),
        foregroundElements(std::move(foregroundElements)),
        _storeForegroundName(storeForegroundName.empty() ? "foreground" : storeForegroundName) {}

  const std::shared_ptr<VortTexture> backgroundTexture;     // or none: a plain ground
  const std::shared_ptr<VortTextureAtlas> foregroundAtlas;  // or none
  const ValueList foregroundElements;

  // The piece that lies over the cards of a hole, or none.
  std::shared_ptr<VortTexture> storeForegroundTexture() const;

 private:
  std::string _storeForegroundName;
};
