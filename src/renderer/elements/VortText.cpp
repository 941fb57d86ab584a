/*
 * Sets a text as a row of letter pictures from one font's sheet. layOut does the work: it measures
 * the text, shrinks the letters if they are too wide, then walks the characters with a pen and
 * reuses the images of the text before. The setters for text, centring and maximum width all end
 * in it, and it hands the text on to the drop shadow.
 */
#include "renderer/elements/VortText.h"

#include <algorithm>
#include <stdexcept>

#include "platform/display/TextUnits.h"
#include "renderer/VortFont.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortImageCollection.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr int UsualLength = 8;
constexpr char32_t NoBreakSpace = 0xA0;

std::string_view bytesOf(const CodePoint& character, std::string_view text, std::size_t end) {
  return text.substr(character.byte, end - character.byte);
}

// Calls visit(code point, its picture or none) for every character.
template <class Visit>
void forEachCharacter(const VortFont& font, std::string_view text, Visit visit) {
  const auto characters = codePoints(text);
  for (std::size_t i = 0; i < characters.size(); ++i) {
    // A character's bytes reach to where the next one begins: in "aé" they are 0 to 1 and 1 to 3.
    const std::size_t end = i + 1 < characters.size() ? characters[i + 1].byte : text.size();
    visit(characters[i].value, font.character(bytesOf(characters[i], text, end)));
  }
}

std::shared_ptr<VortTextureAtlas> sheetOf(const VortFont& font) {
  auto atlas = font.getAtlas();
  if (!atlas) throw std::invalid_argument("a text needs a font with characters");
  return atlas;
}

}  // namespace

// Members are initialised in the order of their declaration, and this relies on it: LetterSpacing
// reads the font before it is moved away, and _letters needs _font to be filled already.
VortText::VortText(std::shared_ptr<VortFont> font, bool smoothing)
    : LetterSpacing(font->DefaultSpacing),
      _font(std::move(font)),
      _smoothing(smoothing),
      _letters(make<VortImageCollection>(sheetOf(*_font), smoothing, UsualLength)) {
  interactive = false;
  addChild(_letters);
}

VortText::~VortText() = default;

void VortText::setText(std::string_view text) {
  if (text == _text) return;
  _text = text;
  layOut();
}

void VortText::setCentered(bool centered) {
  _centered = centered;
  layOut();
}

void VortText::center() {
  setCentered(true);
  setOffsetY(_font->Height / 2);
}

void VortText::setMaxWidth(double maxWidth) {
  _maxWidth = maxWidth;
  layOut();
}

double VortText::textHeight() const {
  return _font->Height;
}

double VortText::getWidth() const {
  // Starts one spacing short, as n letters have n - 1 gaps: widths of 20 and 30 with a spacing of
  // -2 give 2 + 18 + 28 = 48.
  double width = -LetterSpacing;
  forEachCharacter(*_font, _text, [&](char32_t, const std::shared_ptr<VortTexture>& picture) {
    if (picture) width += picture->Width() + LetterSpacing;
  });
  return width;
}

void VortText::layOut() {
  const double width = getWidth();
  if (_centered) _letters->setOffsetX(width / 2);
  const bool shrunk = _maxWidth > 0 && width > _maxWidth;
  if (shrunk) {
    _letters->setScaleX(_maxWidth / width);
    _letters->setScaleY(_maxWidth / width);
  }

  Point pen;
  int count = 0;
  forEachCharacter(*_font, _text, [&](char32_t character, const std::shared_ptr<VortTexture>& picture) {
    // A space moves the pen without taking an image, by at least a fifth of the line height:
    // height 40 and spacing -4 give max(6, 8) = 8.
    if (character == ' ' || character == NoBreakSpace) {
      // Letters overlap with their outlines, which would close the gap.
      pen.x += std::max(_font->Height / 4 + LetterSpacing, _font->Height / 5);
    } else if (character == '\n') {
      pen = {0, pen.y + _font->Height};
    } else if (picture) {
      // Images are made only when the former text had too few: from "99" to "100" two are reused
      // and one is added. Surplus ones go after the loop.
      if (count == _letters->numChildren())
        _letters->addChild(make<VortImage>(picture, _smoothing || shrunk));
      // The cast holds as long as layOut alone fills _letters, and only with VortImages.
      const auto letter = std::static_pointer_cast<VortImage>(_letters->getChildAt(count++));
      letter->setTexture(picture);
      letter->setX(pen.x);
      letter->setY(pen.y);
      pen.x += picture->Width() + LetterSpacing;
    }
  });
  _lineEnd = (pen.x - LetterSpacing) * _letters->scaleX();
  while (_letters->numChildren() > count) _letters->removeChildAt(_letters->numChildren() - 1);
  if (_dropShadow) _dropShadow->setText(_text);
  _letters->updateNeeded();
}

// The look.

std::shared_ptr<VortText> VortText::addDropShadow(std::uint32_t color, double alpha, double distX,
                                                  double distY) {
  const auto shadow = make<VortText>(_font, _smoothing);
  // Centring and spacing must be set before the text, whose layout uses them.
  shadow->_centered = _centered;
  shadow->LetterSpacing = LetterSpacing;
  shadow->setText(_text);
  const auto channel = [color](int shift) { return static_cast<double>((color >> shift) & 255); };
  // Multiplies the picture's colours by 0 and adds the shadow's, keeping the alpha: 0xFF8000 adds
  // 255, 128 and 0.
  shadow->setColorTransform({0, 0, 0, 1, channel(16), channel(8), channel(0), 0});
  shadow->setAlpha(alpha);
  shadow->setOffsetX(offsetX());
  shadow->setOffsetY(offsetY());
  shadow->setX(distX);
  shadow->setY(distY);
  _dropShadow = shadow;
  // Index 0 puts the shadow beneath the letters.
  return addChildAt(shadow, 0);
}

const std::shared_ptr<VortImage>& VortText::mask() const {
  return _letters->mask();
}

void VortText::setMask(const std::shared_ptr<VortImage>& mask) {
  // The letters hold the mask, not the text itself, so the shadow has to be given it separately.
  _letters->setMask(mask);
  if (_dropShadow) _dropShadow->setMask(mask);
}

void VortText::setTintMult(std::uint32_t color) {
  VortElementContainer::setTintMult(color);
  _letters->setTintMult(color);
}

void VortText::setTintAdd(std::uint32_t color) {
  VortElementContainer::setTintAdd(color);
  _letters->setTintAdd(color);
}

void VortText::setColorTransform(const ColorTransform& transform) {
  VortElementContainer::setColorTransform(transform);
  _letters->setColorTransform(transform);
}
