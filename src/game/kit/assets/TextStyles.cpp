/*
 * Supplies the formats and filters of ten numbered text styles, nearly all taken from text fields
 * in a piece of the game's art. init reads those fields into a map by name and sets the two font
 * names from them; the getters then translate a type number into sample names and look these up.
 * init must run before the getters, since without samples a valid type yields neither font nor
 * filters.
 */
#include "game/kit/assets/TextStyles.h"

#include <array>
#include <limits>
#include <map>
#include <string_view>
#include <vector>

#include "framework/Util.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"

std::string TextStyles::EMBEDDED_FONT_STANDARD = "Futura Std";
std::string TextStyles::EMBEDDED_FONT_GAME = "CCZoinks_TAV";

namespace {

// Which samples of the art make a style: its format, and its filters for all sizes below a limit.
struct FilterStep {
  // Exclusive: red at size 30 skips red_small and takes red_medium.
  double below;
  const char* sample;
};
struct StyleSource {
  const char* format;
  std::vector<FilterStep> filters;
};
constexpr double AnySize = std::numeric_limits<double>::infinity();

const std::array<StyleSource, 10>& styleSources() {
  // The position in this array is the type number, so entries must keep their order.
  static const std::array<StyleSource, 10> sources = {{
      {"yellow_small", {{40, "yellow_small"}, {60, "yellow_medium"}, {AnySize, "yellow_large"}}},
      {"red_small", {{20, "red_tiny"}, {30, "red_small"}, {40, "red_medium"}, {AnySize, "red_large"}}},
      {"brown_small",
       {{20, "brown_tiny"}, {30, "brown_small"}, {40, "brown_medium"}, {AnySize, "brown_large"}}},
      {"brown_std", {{AnySize, "brown_std"}}},
      {"generic_button", {{AnySize, "generic_button"}}},
      {"ivory_std", {{AnySize, "ivory_std"}}},
      {"ivory_outline", {{AnySize, "ivory_outline"}}},
      {"score_base", {{AnySize, "score_base"}}},
      {"score_stack", {{AnySize, "score_stack"}}},
      {"score_clear_all", {{AnySize, "score_clear_all"}}},
  }};
  return sources;
}

struct Sample {
  TextFormat format;
  Filters filters;
};

// By name; empty until `init`.
std::map<std::string, Sample, std::less<>>& samples() {
  static std::map<std::string, Sample, std::less<>> samples;
  return samples;
}

const Sample& sample(std::string_view name) {
  // Lets callers take a reference even for a missing name; being static, it outlives the call.
  static const Sample none;
  const auto found = samples().find(name);
  return found == samples().end() ? none : found->second;
}

// The one style that has no sample in the art.
Sample genericButton() {
  return {
      {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = 26, .color = 0xFFFFFF, .align = TextAlign::Center},
      {GlowFilter{.alpha = 0.66, .blurX = 5, .blurY = 5, .strength = 10},
       DropShadowFilter{.distance = 2.5, .alpha = 0.5, .blurX = 3, .blurY = 3}}};
}

const StyleSource* findStyle(int type) {
  const auto& sources = styleSources();
  return type >= 0 && type < static_cast<int>(sources.size()) ? &sources[static_cast<std::size_t>(type)]
                                                              : nullptr;
}

}  // namespace

void TextStyles::init() {
  samples().clear();
  const auto art = Platform::the().symbols->create("link_textStyles");
  if (art) {
    for (const auto& child : art->children()) {
      const auto field = std::dynamic_pointer_cast<TextField>(child);
      if (!field) continue;
      // Before the filters are read, so that the stored sample holds the corrected ones.
      Util::fixBevelFilters(*field);
      samples()[field->name] = {field->defaultTextFormat(), field->filters()};
    }
  }
  // Keeps the present name if the art has no such sample or the sample has no font.
  EMBEDDED_FONT_STANDARD = sample("brown_std").format.font.value_or(EMBEDDED_FONT_STANDARD);
  EMBEDDED_FONT_GAME = sample("brown_small").format.font.value_or(EMBEDDED_FONT_GAME);
  // Last, because it uses the font just set; it also replaces a field of that name from the art.
  samples()["generic_button"] = genericButton();
}

TextFormat TextStyles::getTextFormat(int type, double fontSize, std::optional<TextAlign> align) {
  // An unknown type keeps this gray format, with fontSize as it stands, even 0.
  TextFormat format = {.font = EMBEDDED_FONT_STANDARD, .size = fontSize, .color = 0x808080};
  if (const StyleSource* const style = findStyle(type)) {
    const TextFormat& base = sample(style->format).format;
    // Only four properties are taken over; a fontSize of 0 then means the sample's own size.
    format = {.font = base.font, .size = base.size, .color = base.color, .align = base.align};
    if (fontSize != 0) format.size = fontSize;
  }
  if (align) format.align = align;
  format.bold = format.italic = format.underline = false;
  return format;
}

Filters TextStyles::getTextFilters(int type, double fontSize) {
  const StyleSource* const style = findStyle(type);
  if (!style) return {};
  // The limits rise, so the first match is the narrowest. Size 0 takes the first step here.
  for (const FilterStep& step : style->filters) {
    if (fontSize < step.below) return sample(step.sample).filters;
  }
  return {};
}
