/*
 * Makes a bitmap font by laying all characters out in one text field, turning that field into a
 * single sheet and cutting one picture per character from it. Filter margins widen the letter
 * spacing first, so that glows and shadows of neighbours stay apart, and a negative default
 * spacing takes most of that room back when texts are set. A font may also be filled by hand from
 * a sheet that belongs to someone else; only a sheet built here is disposed with the font.
 */
#include "renderer/VortFont.h"

#include <algorithm>
#include <cmath>

#include "framework/Util.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "renderer/VortUtils.h"
#include "renderer/texture/DisplayObjectTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// All in pixels of the sheet.
constexpr double LineWidth = 2000;
constexpr double Gap = 8;     // between two characters, beside the margins
constexpr double Margin = 2;  // of a character's picture around its box

// Room that filters take beside the letters.
struct Margins {
  double left = 0, right = 0;

  // Only horizontal room counts. A shadow to the left has a negative offset, so subtracting it
  // adds: distance 4 at 180 degrees with blurX 4 gives 2 + 4 = 6 on the left.
  void add(const Filter& filter) {
    if (const auto* glow = std::get_if<GlowFilter>(&filter); glow && !glow->inner) {
      left += glow->blurX / 2;
      right += glow->blurX / 2;
    }
    if (const auto* shadow = std::get_if<DropShadowFilter>(&filter)) {
      const double offset = shadow->distance * std::cos(shadow->angle * Util::DegreeToRadian);
      if (offset + shadow->blurX / 2 > 0) {
        right += offset + shadow->blurX / 2;
      } else {
        left += shadow->blurX / 2 - offset;
      }
    }
  }
};

}  // namespace

std::shared_ptr<VortFont> VortFont::buildFont(std::string_view chars, const TextFormat& format,
                                              bool embedFont, const Filters& filters) {
  const double density = VortUtils::drawingDensity();
  const Filters scaled = Util::scaledFilters(filters, density);
  Margins margins;
  for (const Filter& filter : scaled) margins.add(filter);

  TextFormat drawn;
  drawn.font = format.font;
  drawn.size = format.size.value_or(12) * density;
  drawn.color = format.color;
  drawn.bold = format.bold;
  drawn.italic = format.italic;
  drawn.underline = format.underline;
  // The indent gives the first character of a line the room at its left that the others get from
  // the spacing.
  drawn.letterSpacing = Gap + margins.left + margins.right;
  drawn.blockIndent = margins.left;

  const auto field = make<TextField>();
  field->setAutoSize(AutoSize::Left);
  field->setDefaultTextFormat(drawn);
  field->setEmbedFonts(embedFont);
  field->setFilters(scaled);
  for (const CodePoint& character : codePoints(chars)) {
    std::string text;
    appendUtf8(text, character.value);
    field->appendText(text);
    const auto box = field->charBoundaries(field->length() - 1);
    // The break comes after the character that crosses the limit, so a line may exceed it by that
    // one character.
    if (box && box->right() > LineWidth) field->appendText("\n");
  }
  // No width at all is taken to mean that the embedded font can't show these characters.
  if (field->textWidth() == 0) field->setEmbedFonts(false);

  // Pictures are wider than their letters, so texts must move them together. At density 2 without
  // filters this is -4 / 2 = -2 units; with 6 pixels of filter margins, (-4 - 4.8) / 2 = -4.4.
  const auto font = make<VortFont>((-2 * Margin - std::ceil(margins.left + margins.right) * 0.8) / density);
  font->_ownAtlas = make<VortTextureAtlas>(
      make<DisplayObjectTextureSource>(field, static_cast<int>(std::ceil(field->width())),
                                       static_cast<int>(std::ceil(field->height())), true, density));
  // Goes through the field's text, not `chars`, because the added line breaks shift the positions.
  for (const CodePoint& character : codePoints(field->text())) {
    const auto box = field->charBoundaries(character.unit);
    if (!box) continue;  // a line break
    std::string name;
    appendUtf8(name, character.value);
    // Outward rounding keeps soft edges: a box at x 10.6 with a left margin of 3 starts at 5, and
    // a width of 30.2 gives 26.2, so 27.
    font->addCharacter(
        name, font->_ownAtlas->addTexture(name, static_cast<int>(std::floor(box->x - margins.left - Margin)),
                                          static_cast<int>(std::floor(box->y - Margin)),
                                          static_cast<int>(std::ceil(box->width - Gap + 2 * Margin)),
                                          static_cast<int>(std::ceil(box->height + 2 * Margin))));
  }
  return font;
}

void VortFont::addCharacter(std::string_view character, std::shared_ptr<VortTexture> texture) {
  Height = std::max(Height, texture->Height());
  Characters.insert_or_assign(std::string(character), std::move(texture));
}

std::shared_ptr<VortTexture> VortFont::character(std::string_view character) const {
  const auto found = Characters.find(character);
  return found == Characters.end() ? nullptr : found->second;
}

std::shared_ptr<VortTextureAtlas> VortFont::getAtlas() const {
  if (_ownAtlas || Characters.empty()) return _ownAtlas;
  // Any character will do, as all share a sheet. The cast is unchecked: pictures given to
  // `addCharacter` must come from a VortTextureAtlas.
  return std::static_pointer_cast<VortTextureAtlas>(Characters.begin()->second->Atlas.shared_from_this());
}

void VortFont::dispose() {
  if (_ownAtlas) _ownAtlas->dispose();
  _ownAtlas.reset();
  Characters.clear();
  Height = 0;
}
