// The text half of Util: which font a text is drawn with, and how it is made to fit.

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "framework/Console.h"
#include "framework/Util.h"
#include "platform/core/Platform.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Fonts.h"
#include "platform/display/TextField.h"

namespace {

// A format whose link target is this has its authored size remembered, in the field's border colour.
constexpr const char* SizeRemembered = "fixed";

constexpr double BoxMargin = 6;  // gutters and a little air
constexpr double RoundingError = 0.1;
constexpr double SmallestWrapped = 12, WrappedStep = 2;
constexpr double SmallestLine = 8, ShrinkableLine = 10;

struct FontMappingInfo {
  std::string font;
  bool embedded;
};

struct FontTables {
  std::map<std::string, FontMappingInfo, std::less<>> mapping;  // "*" holds for all fonts
  std::map<std::string, std::string, std::less<>> systemMapping;
  std::set<std::string, std::less<>> systemFonts, embeddedFonts;
};

FontTables& fonts() {
  static FontTables tables;
  return tables;
}

// An entry for "*" beats one for the font's own name. Null means that there is no mapping and the
// authored font stays.
const FontMappingInfo* mappingFor(std::string_view font) {
  const auto& mapping = fonts().mapping;
  auto found = mapping.find("*");
  if (found == mapping.end()) found = mapping.find(font);
  return found == mapping.end() ? nullptr : &found->second;
}

// The format to draw with: the mapped font, or a device font when the embedded one lacks a letter.
TextFormat chooseFont(TextField& field, std::string_view text, bool useLocale) {
  // A filled field is judged by its first letter's format, which also carries the mark that
  // rememberSize looks for; an empty one has only its default.
  TextFormat format = field.text().empty() ? field.defaultTextFormat() : field.textFormat(0);
  const std::string authored = format.font.value_or("");
  if (const FontMappingInfo* mapped = useLocale ? mappingFor(authored) : nullptr) format.font = mapped->font;

  const std::string font = format.font.value_or("");
  std::string tested(text);
  // A line break isn't drawn as a letter, so a comma takes its place in the glyph test.
  std::replace(tested.begin(), tested.end(), '\n', ',');
  if (fonts().embeddedFonts.contains(font) && Platform::the().fonts->hasGlyphs(font, tested)) {
    field.setEmbedFonts(true);
    return format;
  }
  format.font = Util::findValidSystemFont(font);
  format.bold = format.italic = false;
  field.setEmbedFonts(false);
  return format;
}

// A text's authored size is kept in its field, so that every new text starts from it.
void rememberSize(TextField& field, TextFormat& format) {
  // The mark travels in the format: setText makes it the default before setting the text, and
  // chooseFont reads it back on the next call. A field authored at 24 and shrunk to 18 comes in
  // with 18 and is set to 24 again here. The size is kept as a whole number, and the border is
  // switched off so that its colour doesn't show.
  if (format.url != SizeRemembered) {
    format.url = SizeRemembered;
    field.setBorder(false);
    field.setBorderColor(static_cast<std::uint32_t>(format.size.value_or(12)));
  } else if (field.borderColor() > 0) {
    format.size = field.borderColor();
  }
}

void fitWrapped(TextField& field, TextFormat& format) {
  const double rotation = field.rotation();
  // The box is measured and the text fitted unrotated; the rotation is put back at the end.
  field.setRotation(0);
  const double width = field.width() - BoxMargin, height = field.height() - BoxMargin;
  const auto overflows = [&] {
    // Text wider than the space between the gutters holds a word too long for a line. The 0.1
    // keeps rounding from counting as overflow.
    const bool breaksWord = field.textWidth() > field.boxWidth() - 2 * TextField::Gutter + RoundingError;
    // The width less its margin counts only for a single line or without word wrap, because
    // wrapped lines may run close to the edge.
    return field.textHeight() > height || breaksWord ||
           (field.textWidth() > width && (field.numLines() == 1 || !field.wordWrap()));
  };
  // Size 17 goes to 15, then 13, and stops, as 11 would be below 12. Text that is still too big
  // then stays so.
  while (overflows()) {
    const double smaller = format.size.value_or(12) - WrappedStep;
    if (smaller < SmallestWrapped) break;
    format.size = smaller;
    field.setTextFormat(format);
  }
  field.setRotation(rotation);
}

void fitLine(TextField& field, TextFormat& format, bool considerParentFilters) {
  const double box = field.width();
  double filters = Util::getFilterWidth(field, considerParentFilters);
  const auto overflows = [&] {
    return field.maxScrollH() > 0 || field.textWidth() * field.scaleX() + filters > box;
  };
  while (overflows() && format.size.value_or(12) >= ShrinkableLine) {
    const double size = *format.size;
    // Scales the size by the share of the needed width that the box offers: size 20 in a box of
    // 100, with 20 to scroll and 5 of filters, gives 20 * 100 / 125 = 16. The result is then
    // measured again.
    const double smaller =
        std::max(SmallestLine, std::floor(size * box / (box + field.maxScrollH() + filters)));
    // With nothing to scroll and no filters the formula returns a whole size unchanged, and
    // without this exit the loop would not end.
    if (smaller == size) break;
    format.size = smaller;
    field.setTextFormat(format);
    filters = Util::getFilterWidth(field, considerParentFilters);
  }
  field.setDefaultTextFormat(format);
}

double turnedBy(const DisplayObject& node) {
  double rotation = node.rotation();
  const DisplayContainer* root = node.root();
  for (const DisplayContainer* parent = node.parent(); parent && parent != root; parent = parent->parent()) {
    rotation += parent->rotation();
  }
  return rotation;
}

struct Extent {
  double left = 0, right = 0;
};

// A shadow is its blur moved sideways: angle 0, distance 4 and blur 6 take 2 on the left and 10 on
// the right, angle 180 the reverse. Inner glows and other kinds of filter count as nothing.
Extent filterExtent(const Filter& filter) {
  if (const auto* glow = std::get_if<GlowFilter>(&filter)) {
    return glow->inner ? Extent{} : Extent{glow->blurX, glow->blurX};
  }
  if (const auto* shadow = std::get_if<DropShadowFilter>(&filter)) {
    const double offset = std::cos(shadow->angle * Util::DegreeToRadian) * shadow->distance;
    const double near = std::max(0.0, shadow->blurX - std::abs(offset)),
                 far = std::abs(offset) + shadow->blurX;
    return offset > 0 ? Extent{near, far} : Extent{far, near};
  }
  return {};
}

// Filters overlap, so each side takes its widest and not the sum: a glow of 6 and 6 with a shadow
// of 2 and 10 needs 6 + 10 = 16.
double ownFilterWidth(const DisplayObject& node) {
  Extent widest;
  for (const Filter& filter : node.filters()) {
    const Extent extent = filterExtent(filter);
    widest = {std::max(widest.left, extent.left), std::max(widest.right, extent.right)};
  }
  return widest.left + widest.right;
}

}  // namespace

std::shared_ptr<DisplayObject> Util::setText(const std::shared_ptr<TextField>& field, std::string_view text,
                                             TextOptions options) {
  if (!field) return nullptr;
  if (text.empty()) {
    field->setText("");
    return field;
  }
  field->mouseEnabled = false;
  fixBevelFilters(*field);

  // The order matters: the size is restored and the format made the default before the text is
  // set, so that fitting starts from the new text in its final font at the authored size.
  TextFormat format = chooseFont(*field, text, options.useLocale);
  rememberSize(*field, format);
  field->setDefaultTextFormat(format);
  field->setText(text);
  if (!field->multiline()) {
    fitLine(*field, format, options.considerParentFilters);
  } else if (field->autoSize() == AutoSize::None) {
    fitWrapped(*field, format);
  }

  const bool staysLevel =
      !options.rotateSystemFonts && !field->embedFonts() && field->parent() && !field->input();
  // Takes away the turn of the parents: a field at 10 in a clip at 30 adds up to 40 and is set to
  // -30. A second call changes nothing, because the sum is then 0.
  if (staysLevel) field->setRotation(field->rotation() - turnedBy(*field));
  return field;
}

std::shared_ptr<TextField> Util::setHtmlText(const std::shared_ptr<TextField>& field, std::string_view markup,
                                             bool mouseEnabled) {
  if (!field) return nullptr;
  const TextFormat format = chooseFont(*field, markup, true);
  fixBevelFilters(*field);
  const double rotation = field->rotation();
  field->setDefaultTextFormat(format);
  field->setHtmlText(markup);

  field->setRotation(0);
  const double textWidth = field->textWidth() + 4 + getFilterWidth(*field),
               textHeight = field->textHeight() + 4;
  // Text is never enlarged. Without filters, a text 196 wide needs 200, and a field of 150 scales
  // it by 0.75.
  const double scale = std::min({1.0, field->height() / textHeight, field->width() / textWidth});
  field->setScaleX(scale);
  field->setScaleY(scale);
  if (scale != 1) {
    const TextAlign align = format.align.value_or(TextAlign::Left);
    field->setAutoSize(align == TextAlign::Left    ? AutoSize::Left
                       : align == TextAlign::Right ? AutoSize::Right
                                                   : AutoSize::Center);
  }
  field->setRotation(rotation);
  field->mouseEnabled = mouseEnabled;
  return field;
}

// Settles only the font, without the language's mapping and without fitting. A blank text stands
// for what the field already holds.
void Util::checkForValidFontWithText(const std::shared_ptr<TextField>& field, std::string_view text) {
  if (!field || (text.empty() && field->text().empty())) return;
  const TextFormat format = chooseFont(*field, text.empty() ? field->text() : text, false);
  field->setDefaultTextFormat(format);
  field->setTextFormat(format);
}

void Util::setMaskText(const std::shared_ptr<DisplayContainer>& clip, std::string_view text, bool useLocale) {
  if (!clip) return;
  const auto field = std::dynamic_pointer_cast<TextField>(clip->childByName("inst_text"));
  if (!field) return;
  setText(field, text, {.useLocale = useLocale, .considerParentFilters = true});
  fixBevelFilters(*clip);
  const auto gradient = clip->childByName("inst_gradient");
  if (!gradient) return;
  // Letters of any font can be a mask here, device fonts included.
  gradient->visible = true;
  gradient->setMask(field);
}

void Util::fixBevelFilters(DisplayObject& node) {
  if (node.filters().empty()) return;
  Filters filters = node.filters();
  for (Filter& filter : filters) {
    const auto bevel = std::get_if<BevelFilter>(&filter);
    // Colours are compared as plain numbers, so red weighs most, then green, then blue. Once
    // swapped, they stay put on later calls.
    if (bevel && bevel->highlightColor < bevel->shadowColor) {
      std::swap(bevel->highlightColor, bevel->shadowColor);
    }
  }
  node.setFilters(std::move(filters));
}

double Util::getFilterWidth(const DisplayObject& node, bool includeParents) {
  double width = ownFilterWidth(node);
  if (!includeParents) return width;
  for (const DisplayContainer* parent = node.parent(); parent; parent = parent->parent()) {
    width = std::max(width, ownFilterWidth(*parent));
  }
  return width;
}

// Drops the mappings too, so they must be added after this call; addSystemFontMapping also needs
// the device fonts listed here.
void Util::initValidSystemFonts() {
  fonts() = FontTables();
  for (const Fonts::Font& font : Platform::the().fonts->list()) {
    (font.embedded ? fonts().embeddedFonts : fonts().systemFonts).insert(font.name);
  }
}

void Util::addFontMapping(std::string_view from, std::string_view to, bool embedded) {
  fonts().mapping.insert_or_assign(std::string(from), FontMappingInfo{std::string(to), embedded});
}

// A font that the device has needs no replacement. Otherwise each installed candidate overwrites
// the one before, so the last one holds.
void Util::addSystemFontMapping(std::string_view from, const std::vector<std::string>& candidates) {
  if (fonts().systemFonts.contains(from)) return;
  for (const std::string& candidate : candidates) {
    if (fonts().systemFonts.contains(candidate))
      fonts().systemMapping.insert_or_assign(std::string(from), candidate);
  }
}

// A font that is neither installed nor mapped gives Arial, with an error in the log.
std::string Util::findValidSystemFont(std::string_view name) {
  if (name == "_sans" || fonts().systemFonts.contains(name)) return std::string(name);
  const auto found = fonts().systemMapping.find(name);
  if (found != fonts().systemMapping.end()) return found->second;
  Console::error("Couldn't find suitable replacement for " + std::string(name));
  return "Arial";
}
