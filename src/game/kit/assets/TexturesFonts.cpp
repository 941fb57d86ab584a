/*
 * Builds the number fonts and stores them in the catalogue. Some looks are spelled out here and go
 * through makeFont, the others come from TextStyles through makeStyledFont. TextStyles::init has
 * to run before setupFonts, which reads the embedded font names that it sets.
 */
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "renderer/VortFont.h"

// The fonts of the numbers that change while the game runs. Sizes are units.

namespace {

Textures::Font makeFont(const char* characters, const std::string& font, double size, std::uint32_t color,
                        const Filters& filters) {
  TextFormat format;
  format.font = font;
  format.size = size;
  format.color = color;
  return VortFont::buildFont(characters, format, true, filters);
}

// The size goes to the format and to the filters alike, because the outlines are chosen to suit
// it.
Textures::Font makeStyledFont(const char* characters, int style, double size) {
  return VortFont::buildFont(characters, TextStyles::getTextFormat(style, size), true,
                             TextStyles::getTextFilters(style, size));
}

}  // namespace

void Textures::setupFonts() {
  const DropShadowFilter shadow{.distance = 1, .blurX = 2, .blurY = 2, .strength = 6};
  const GlowFilter blackRim{.blurX = 2, .blurY = 2, .strength = 5};
  const GlowFilter paleRim{.color = 0xFFFFCC, .blurX = 3, .blurY = 3, .strength = 10};
  ScoreFont = makeFont("0123456789.,", TextStyles::EMBEDDED_FONT_STANDARD, 42, 0xFFFFCC, {shadow});
  HoleNumberFont = makeFont("0123456789", TextStyles::EMBEDDED_FONT_STANDARD, 34, 0xFFFFFF, {blackRim});
  // Set on the finished font, as makeFont takes no spacing.
  HoleNumberFont->DefaultSpacing = -8;
  CardsLeftFont = makeFont("0123456789", TextStyles::EMBEDDED_FONT_GAME, 30, 0x660000, {paleRim});
  ChallengeProgressFont = makeStyledFont("0123456789.,/", TextStyles::IVORY_OUTLINE, 26);
  // The only one here with letters, and the only one built without a filter.
  CardValueFont = makeFont("0123456789AJQK", TextStyles::EMBEDDED_FONT_STANDARD, 28, 0xFFFFCC, {});
  FloatingScoreFont = makeStyledFont("0123456789.,", TextStyles::PLAY_CARD_SCORE, 36);
  FloatingClearStackFont = makeStyledFont("0123456789.,", TextStyles::CLEAR_COLUMN_SCORE, 36);
}
