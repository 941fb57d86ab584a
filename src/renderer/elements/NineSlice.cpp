/*
 * Finds the nine pieces in the picture's atlas by name, the picture's own name plus a suffix, and
 * works out how far the middle ones stretch. L, C and R must be there; a missing TC or BC counts
 * as height 0.
 */
#include "renderer/elements/NineSlice.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "renderer/texture/VortTextureAtlas.h"

NineSlice::NineSlice(const VortTexture& whole) : _columns(0, 0, 0, 0), _rows(0, 0, 0, 0) {
  constexpr std::string_view Names[] = {"TL", "TC", "TR", "L", "C", "R", "BL", "BC", "BR"};
  for (int index = 0; index < whole.Atlas.numTextures();
       ++index) {  // the upper and lower rows may be left out
    const auto piece = whole.Atlas.textureAt(index);
    if (!piece->Name.starts_with(whole.Name)) continue;
    const auto place = std::ranges::find(Names, std::string_view(piece->Name).substr(whole.Name.size()));
    if (place != std::end(Names)) _pieces[static_cast<std::size_t>(place - Names)] = piece;
  }
  const auto height = [this](std::size_t piece) { return _pieces[piece] ? _pieces[piece]->Height() : 0; };
  _columns = {whole.Width(), _pieces[3]->Width(), _pieces[4]->Width(), _pieces[5]->Width()};
  _rows = {whole.Height(), height(1), height(4), height(7)};
}

double NineSlice::Axis::stretch(double scale) {
  if (scale == 0) return 0;
  const double target = std::abs(scale) * _whole;
  // With a whole of 100 and edges of 20, scale 3 leaves 300 - 40 = 260 for the middle and returns
  // 1. Scale 0.2 leaves -20: the middle vanishes and the image itself shrinks by 20 / 40 = 0.5.
  _stretch = target - _first - _last;
  if (_stretch > 0 && _middle > 0) _middleScale = _stretch / _middle;
  const double left = _stretch >= 0 ? 1 : target / (_first + _last);
  return std::copysign(left, scale);
}

double NineSlice::Axis::position(std::size_t place) const {
  if (place == 0) return 0;
  return place == 1 ? _first : _first + std::max(_stretch, 0.0);
}
