#pragma once

#include <optional>
#include <string>

#include "platform/display/Filter.h"
#include "platform/display/TextFormat.h"

// The ten looks of the texts in the GPU scene, read from the authored samples in link_textStyles:
//
//   const auto format = TextStyles::getTextFormat(TextStyles::RED_GAME, 24);
//   title->setFilters(TextStyles::getTextFilters(TextStyles::RED_GAME, 24));
class TextStyles {
 public:
  TextStyles() = delete;

  static constexpr int YELLOW_GAME = 0;
  static constexpr int RED_GAME = 1;
  static constexpr int BROWN_GAME = 2;
  static constexpr int BROWN_STANDARD = 3;
  static constexpr int GENERIC_BUTTON = 4;
  static constexpr int IVORY_STANDARD = 5;
  static constexpr int IVORY_OUTLINE = 6;
  static constexpr int PLAY_CARD_SCORE = 7;
  static constexpr int CLEAR_COLUMN_SCORE = 8;
  static constexpr int CLEAR_BOARD_SCORE = 9;

  // The game's two fonts, for formats of one's own. `init` takes them from the samples.
  static std::string EMBEDDED_FONT_STANDARD;
  static std::string EMBEDDED_FONT_GAME;

  static void init();

  // Font, size, colour and alignment; bold, italic and underline off. Size 0 and no alignment: the sample's.
  // Unknown ids are grey in the standard font.
  static TextFormat getTextFormat(int type, double fontSize = 0, std::optional<TextAlign> align = {});
  // Outlines and shadows that suit the size, their lengths in units.
  static Filters getTextFilters(int type, double fontSize = 0);
};
