/*
 * Shapes the text with the font's face and joins the source text of the letters that the shaper
 * marks as missing, so one that is missing twice appears twice in the result.
 */
#include "MissingLetters.h"

#include "platform/display/Fonts.h"
#include "platform/display/TextShaper.h"
#include "platform/display/TextUnits.h"

std::string missingLetters(const std::string& font, const std::string& text) {
  const bool device = font == DeviceFont;
  const Fonts& fonts = currentFonts();
  const FaceStyle face{fonts.face(font, !device), fonts.weight(font, !device), false, device};
  std::string missing;
  for (const ShapedLetter& letter : shapeText(text, {{utf16Length(text), face}}, fonts.language).letters) {
    // Shaped letters are counted in UTF-16 units, but substr needs bytes.
    const std::size_t begin = byteOfUnit(text, letter.begin);
    if (letter.missing) missing += text.substr(begin, byteOfUnit(text, letter.end) - begin);
  }
  return missing;
}
