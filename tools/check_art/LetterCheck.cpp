/*
 * Checks and shows whether the fonts have the letters that the game's texts need. Both entry
 * points read the same samples, sorted by language, then by font, then as a list of texts. One
 * looks for missing letters and adds a line to the faults for each gap; the other lays the samples
 * out under each other and writes a picture per language. For text that no sample foresees, whole
 * scripts are put together from ranges of code points and from old encodings, and held against the
 * device font.
 */
#include "LetterCheck.h"

#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <utility>

#include "MissingLetters.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Clip.h"
#include "platform/display/Fonts.h"
#include "platform/display/PictureFile.h"
#include "platform/display/TextField.h"
#include "platform/display/TextShaper.h"
#include "platform/display/TextUnits.h"

namespace {

// Both ends belong to the range: 0x410 to 0x44F gives 64 letters.
std::string letters(char32_t first, char32_t last) {
  std::string text;
  for (char32_t letter = first; letter <= last; ++letter) appendUtf8(text, letter);
  return text;
}

// All characters that a two-byte encoding has in a range of rows.
std::string encodedLetters(const char* encoding, int firstRow, int lastRow) {
  // ICU calls do nothing when they are handed an error that is already set, so this has to start
  // as U_ZERO_ERROR.
  UErrorCode error = U_ZERO_ERROR;
  // Closes the converter on every way out, also by an exception.
  const std::unique_ptr<UConverter, decltype(&ucnv_close)> converter(ucnv_open(encoding, &error),
                                                                     &ucnv_close);
  if (U_FAILURE(error)) throw std::runtime_error(std::string("unknown encoding ") + encoding);
  constexpr char16_t PrivateUse = 0xE000;  // from here on: places that no letter has
  std::string text;
  for (int row = firstRow; row <= lastRow; ++row) {
    // The second byte has 94 values, so the 32 rows from 0xB0 to 0xCF make 3008 pairs to try.
    for (int column = 0xA1; column <= 0xFE; ++column) {
      const char bytes[] = {static_cast<char>(row), static_cast<char>(column)};
      const icu::UnicodeString letter(bytes, 2, converter.get(), error);
      // A pair without a letter becomes U+FFFD, which lies above the limit and so drops out
      // together with the private places. The call appends to the text.
      if (letter.length() == 1 && letter[0] < PrivateUse) letter.toUTF8String(text);
    }
  }
  return text;
}

// What names and messages from anywhere may hold.
std::vector<std::pair<std::string, std::string>> scripts() {
  // Kana and Hangul fill whole ranges of Unicode and are named by them. The Chinese characters in
  // common use lie scattered there, so the rows of the older national encodings choose them.
  return {
      {"Latin", letters(0x20, 0x7E) + letters(0xA0, 0xFF) + "Œœ’“”„…‐"},
      {"Turkish", "ĞğİıŞşÇçÖöÜü"},
      {"Cyrillic", letters(0x410, 0x44F) + "Ёё"},
      {"Japanese", letters(0x3041, 0x3096) + letters(0x30A1, 0x30FC) + encodedLetters("EUC-JP", 0xB0, 0xCF)},
      {"Chinese", encodedLetters("GB2312", 0xB0, 0xF7)},
      {"Korean", letters(0xAC00, 0xD7A3)},
      {"full-width", letters(0xFF01, 0xFF5E)},
  };
}

Names readSamples(const std::string& file) {
  return Names::parse(std::ifstream(file));
}

// The width is fixed and the text wraps, so a long sample grows downwards. The caller reads the
// height from the field.
std::shared_ptr<TextField> makeField(const std::string& font, double size, const std::string& text,
                                     double width) {
  constexpr std::uint32_t Ink = 0x4A210B;
  auto field = make<TextField>();
  TextFormat format;
  format.font = font;
  format.size = size;
  format.color = Ink;
  field->setEmbedFonts(font != DeviceFont);
  field->setDefaultTextFormat(format);
  field->setMultiline(true);
  field->setWordWrap(true);
  field->setWidth(width);
  field->setAutoSize(AutoSize::Left);
  field->setText(text);
  return field;
}

}  // namespace

// Goes through everything and doesn't stop at the first gap, so one run names them all. The
// samples are tried in the fonts they are listed under, the scripts only in the device font.
void checkLetters(const std::string& samplesFile, Faults& faults) {
  const Names samples = readSamples(samplesFile);
  for (const auto& [language, sample] : samples.items()) {
    for (const auto& [font, texts] : sample.items())
      for (const std::string text : texts)
        if (const std::string missing = missingLetters(font, text); !missing.empty())
          faults.push_back("letters: " + font + " lacks " + missing + " for " + language);
  }
  // A font without a script may lack thousands of letters, so the message gives their number and
  // only the first 60 bytes of them: 20 letters of Korean, at three bytes each.
  for (const auto& [script, text] : scripts())
    if (const std::string missing = missingLetters(DeviceFont, text); !missing.empty())
      faults.push_back(std::string("letters: ") + DeviceFont + " lacks " +
                       std::to_string(codePoints(missing).size()) + " " + script +
                       " letters: " + missing.substr(0, 60));
}

void drawLetterPages(const std::string& samplesFile, const std::string& folder) {
  constexpr double Width = 900, Margin = 30, Gap = 12;
  constexpr std::uint32_t Paper = 0xFFFBEBC2;
  std::filesystem::create_directories(folder);
  const Names samples = readSamples(samplesFile);
  for (const auto& [language, sample] : samples.items()) {
    // A new page for each language, filled from the top again.
    const auto page = make<Clip>();
    double y = Margin;
    for (const auto& [font, texts] : sample.items()) {
      for (const std::string text : texts) {
        for (const double size : {44.0, 28.0, 20.0}) {
          const auto field = makeField(font, size, text, Width - 2 * Margin);
          field->setX(Margin);
          field->setY(y);
          page->addChild(field);
          y += field->boxHeight() + Gap;
        }
      }
    }
    // Made only now, as the height is known once all texts have wrapped. Fields 52, 34 and 24
    // high, each with its gap of 12, take y from 30 to 176, and the lower margin makes the picture
    // 206 high.
    Bitmap picture(static_cast<int>(Width), static_cast<int>(std::ceil(y + Margin)), false, Paper);
    picture.draw(*page);
    writePng(picture, folder + "/" + language + ".png");
  }
}
