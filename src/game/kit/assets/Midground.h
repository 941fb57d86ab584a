#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

class GameBackground;
class ValueMap;
class VortImage;
class VortTextureAtlas;

// The pieces that stand before a course's picture: a composition as wide as that picture, in the middle of
// the display, with some of its pieces pulled in to the sides of narrow displays.
class Midground : public VortElementContainer {
 public:
  // Lays out the pieces of a scenery, or clears them away. Other children leave, too.
  void update(const GameBackground* scenery);

  // Over the pieces' own tints.
  void setLight(const ColorTransform& light);

 private:
  void addPiece(const GameBackground& scenery, const ValueMap& piece, double widening);

  struct Piece {
    std::shared_ptr<VortImage> image;
    ColorTransform ownTint;
  };

  std::shared_ptr<VortTextureAtlas> _atlas;  // of the pieces shown
  std::vector<Piece> _pieces;
};
