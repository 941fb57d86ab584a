/*
 * Builds the foreground as images in a container whose origin is the left edge of the course
 * picture's frame. update() sets that origin, then addPiece() places each piece relative to it and
 * notes its own tint for setLight().
 */
#include "game/kit/assets/Midground.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "game/kit/assets/GameBackground.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// How far pieces at the sides reach out of a display narrower than 16:9, in units.
int sideInset() {
  // Grows evenly from 0 at 1.775: an aspect of 1.5 gives 31, 1.333 gives 50, and narrower ones
  // more.
  constexpr double Wide = 1.775, Narrow = 1.333, InsetOfNarrow = 50;
  const double aspect = static_cast<double>(AppBase::VisibleWidth) / AppBase::ScreenHeight;
  return static_cast<int>(InsetOfNarrow * std::max(0.0, (Wide - aspect) / (Wide - Narrow)));
}

// [x, y]
Point pairOf(const Value& value, Point fallback) {
  const ValueList& list = value.list();
  return list.size() < 2 ? fallback : Point{list[0].number(fallback.x), list[1].number(fallback.y)};
}

}  // namespace

void Midground::update(const GameBackground* scenery) {
  if (!scenery) return removeChildren();
  if (scenery->foregroundAtlas && scenery->foregroundAtlas == _atlas) return;
  removeChildren();
  _pieces.clear();
  // Comes after the images drawn from the old sheet have left both the container and _pieces.
  if (_atlas) _atlas->dispose();
  _atlas = scenery->foregroundAtlas;
  if (!_atlas) return;

  double frameWidth = AppBase::VisibleWidth, widening = 1;
  if (scenery->backgroundTexture) {
    const VortTextureAtlas& picture = scenery->backgroundTexture->Atlas;
    // Displays wider than the picture enlarge it, but not the pieces: those belong into a frame of its plain
    // width.
    frameWidth = picture.Width() * AppBase::ScreenHeight / picture.Height();
    // Pieces that are kept much coarser than the picture are drawn wider.
    constexpr double MuchCoarser = 1.75;
    // Factors of 4 and 1 give 4 / 1 / 1.75, about 2.29; equal factors would give 0.57 and are held
    // at 1.
    widening = std::max(1.0, picture.textureSource()->bitmapScaleFactor() /
                                 _atlas->textureSource()->bitmapScaleFactor() / MuchCoarser);
  }
  // Must precede addPiece(), which reads x(). A frame of 1200 on a display of 1000 starts at -100.
  setX(AppBase::VisibleWidth / 2.0 - static_cast<int>(frameWidth) / 2.0);
  for (const Value& piece : scenery->foregroundElements) addPiece(*scenery, piece.map(), widening);
}

void Midground::addPiece(const GameBackground& scenery, const ValueMap& piece, double widening) {
  const auto texture = scenery.foregroundAtlas->getTexture(piece["name"].text());
  if (!texture) return;
  const std::string& side = piece["align"].text();
  // Moves a piece from the frame's edge to the display's, then out by the inset. With x() at -100
  // and an inset of 12, left pieces shift by 88 and right ones by -88.
  const double sideX = side == "left" ? -x() - sideInset() : side == "right" ? x() + sideInset() : 0;
  const Point offset = pairOf(piece["offset"], {0, 0}), scale = pairOf(piece["scale"], {1, 1});
  const auto image =
      addImage(texture, sideX + offset.x, offset.y, scale.x * widening, scale.y, piece["rotation"].number());
  // 0 means no tint, so black can't be asked for.
  if (const int tint = piece["tint"].integer()) image->setTintMult(static_cast<std::uint32_t>(tint));
  _pieces.push_back({image, image->colorTransform()});
}

// Starts from ownTint each time, so a new light replaces the last one instead of adding to it.
void Midground::setLight(const ColorTransform& light) {
  for (const Piece& piece : _pieces) piece.image->setColorTransform(piece.ownTint.then(light));
}
