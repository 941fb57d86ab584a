/*
 * Lays texts out in one shared field, draws each into a bitmap of its own and shows that bitmap as
 * the element's texture. Setters only set a flag; render and the measuring methods redraw first if
 * it is set. A redraw lays out, keeps the measures, draws, places the pivot and empties the field
 * again. Bitmap and texture are made by the first drawing, refreshed by later ones and dropped
 * together by detach.
 */
#include "renderer/elements/VortTextRendered.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/Util.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// The one field in which all rendered texts are laid out.
const std::shared_ptr<TextField>& sharedField() {
  static const auto field = make<TextField>();
  return field;
}

// What a format leaves open must not come from the text before.
const TextFormat& plainFormat() {
  static const TextFormat format = TextField().defaultTextFormat();
  return format;
}

// Units beside the text that outer glows need.
int glowRoom(const Filters& filters) {
  int room = 0;
  for (const Filter& filter : filters) {
    const auto glow = std::get_if<GlowFilter>(&filter);
    // Blurs add up: outer glows of 2.5 and 4 need 3 + 4 = 7 units on each side, so layOut takes 14
    // off the width.
    if (glow && !glow->inner) room += static_cast<int>(std::ceil(glow->blurX));
  }
  return room;
}

int roundedUp(double px) {
  return static_cast<int>(std::ceil(px));
}

// Pixels per unit; fewer for a box that no texture could hold.
double densityFor(int boxWidth, int boxHeight) {
  // Two pixels stay free because sides are rounded up later and may be made even. The lower bound
  // of 1 below keeps an empty box from dividing by zero.
  constexpr int Rounding = 2;
  return std::min(
      {VortUtils::drawingDensity(),
       static_cast<double>(VortTextureAtlas::MaxTextureWidth - Rounding) / std::max(1, boxWidth),
       static_cast<double>(VortTextureAtlas::MaxTextureHeight - Rounding) / std::max(1, boxHeight)});
}

int bitmapSide(double px) {
  const int side = std::max(1, roundedUp(px));
  if (!VortTextureAtlas::PowerOfTwoRequired) return side + side % 2;
  return static_cast<int>(VortUtils::getNextPowerOfTwo(static_cast<std::uint32_t>(side)));
}

}  // namespace

VortTextRendered::VortTextRendered(int width, int height, std::string_view text, const TextFormat& format,
                                   bool multiline, bool useLocale)
    : VortImage(nullptr),
      _format(format),
      _text(text),
      _boxWidth(width),
      _boxHeight(height),
      _multiline(multiline),
      _useLocale(useLocale) {
  interactive = false;
}

VortTextRendered::~VortTextRendered() = default;

std::shared_ptr<VortTextRendered> VortTextRendered::fromTextField(const TextField& field) {
  TextFormat format = field.defaultTextFormat();
  // The new text gets no scale of its own, so scaleY goes into the letter size: 12 at a scaleY of
  // 1.5 becomes 18.
  format.size = format.size.value_or(12) * field.scaleY();
  const auto text = make<VortTextRendered>(static_cast<int>(field.width()), static_cast<int>(field.height()),
                                           field.text(), format, field.multiline());
  text->setFilters(field.filters());
  text->setX(field.x());
  text->setY(field.y());
  text->setRotation(field.rotation());
  return text;
}

void VortTextRendered::setText(std::string_view text) {
  if (text == _text) return;
  _text = text;
  _redrawPending = true;
}

void VortTextRendered::setFilters(Filters filters) {
  _filters = std::move(filters);
  _redrawPending = true;
}

// Measures.

double VortTextRendered::textWidth() {
  redrawIfPending();
  return _textWidth;
}

double VortTextRendered::textHeight() {
  redrawIfPending();
  return _textHeight;
}

Rect VortTextRendered::getPixelBounds() {
  redrawIfPending();
  return _bitmap->visibleBounds();
}

double VortTextRendered::pixelWidth() {
  return getPixelBounds().width / densityFor(_boxWidth, _boxHeight);
}

double VortTextRendered::pixelHeight() {
  return getPixelBounds().height / densityFor(_boxWidth, _boxHeight);
}

void VortTextRendered::center() {
  _centered = true;
  // With a redraw pending there may be no texture yet and the measures are stale; redraw then
  // places the pivot itself.
  if (!_redrawPending) placePivot();
}

void VortTextRendered::placePivot() {
  const bool inBox = _format.align == TextAlign::Center;
  setOffsetX((inBox ? texture()->Width() : _textWidth) / 2);
  setOffsetY(_textHeight / 2);
}

// Drawing.

void VortTextRendered::render(const Matrix& toClip, double parentAlpha) {
  // Leaves before the redraw, so an empty text costs no texture and the flag stays set.
  if (_text.empty()) return;
  redrawIfPending();
  VortImage::render(toClip, parentAlpha);
}

void VortTextRendered::detach() {
  if (_disposable && texture()) {
    texture()->Atlas.dispose();
    setTexture(nullptr);
    _bitmap.reset();
    // With the bitmap gone, the next render or measuring has to build both anew.
    _redrawPending = true;
  }
  VortImage::detach();
}

void VortTextRendered::redrawIfPending() {
  if (std::exchange(_redrawPending, false)) redraw();
}

double VortTextRendered::fieldX() const {
  return glowRoom(_filters);
}

const TextField& VortTextRendered::layOut() {
  TextField& field = *sharedField();
  // The fitting begins anew from the size of the format: see Util::setText.
  _format.url = "";
  field.setBorder(false);
  field.setBorderColor(0);
  field.setText("");
  // The plain format is the base and _format goes over it; in the other order the plain values
  // would win.
  field.setDefaultTextFormat(plainFormat());
  field.setDefaultTextFormat(_format);
  field.setBox(_boxWidth - 2 * fieldX(), _boxHeight);
  field.setMultiline(_multiline);
  field.setWordWrap(_multiline);
  field.setEmbedFonts(true);
  field.setFilters(_filters);
  Util::setText(sharedField(), _text, {.useLocale = _useLocale});
  return field;
}

void VortTextRendered::redraw() {
  layOut();
  TextField& field = *sharedField();
  _textWidth = field.textWidth();
  _textHeight = field.textHeight();

  drawField(field);
  // Must follow drawField, since the pivot of centred text is taken from the texture's width.
  if (_centered) placePivot();
  field.setText("");
}

void VortTextRendered::drawField(TextField& field) {
  const double density = densityFor(_boxWidth, _boxHeight);
  const bool isNew = !_bitmap;
  if (isNew) {
    _bitmap = std::make_shared<Bitmap>(bitmapSide(_boxWidth * density), bitmapSide(_boxHeight * density));
  } else {
    // The texture goes on using this bitmap, so the old letters are wiped instead of making a new
    // one.
    std::fill_n(_bitmap->data(), _bitmap->width() * _bitmap->height(), 0);
  }
  field.setFilters(Util::scaledFilters(_filters, density));
  // Units become pixels here: with a glow room of 7 and a density of 2, the text starts 14 pixels
  // from the left.
  _bitmap->draw(field, {density, 0, 0, density, fieldX() * density, 0}, true, VortUtils::RenderQuality);
  if (!isNew) return texture()->Atlas.refreshBinding();

  const auto atlas = make<VortTextureAtlas>(make<BitmapTextureSource>(_bitmap, density));
  // The region covers the box alone, without the padding of bitmapSide: 151 pixels of a bitmap
  // that is 152 wide.
  setTexture(
      atlas->addTexture("text", 0, 0, roundedUp(_boxWidth * density), roundedUp(_boxHeight * density)));
}
