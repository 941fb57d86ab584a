/*
 * Builds a text field from a named style: the constructor reads the style, sets format and
 * wrapping, then decides between a fixed box and one that grows, and sets the text last.
 */
#include "framework/ui/SimpleStaticText.h"

#include "framework/ui/SimpleStyle.h"

namespace {

TextAlign alignment(const std::string& name) {
  if (name == "center") return TextAlign::Center;
  return name == "right" ? TextAlign::Right : TextAlign::Left;
}

}  // namespace

TextFormat SimpleStaticText::formatOf(const Dict& style) {
  return {.font = style.get("font").text("Arial"),
          .size = style.get("size").number(12),
          .color = static_cast<std::uint32_t>(style.get("color").number(0xFFFFFF)),
          .align = alignment(style.get("align").text())};
}

SimpleStaticText::SimpleStaticText(std::string_view text, double width, double height,
                                   std::string_view styleName) {
  const Dict& style = SimpleStyle::getStylesheet(styleName);
  const bool multiline = style.get("multiline").boolean();
  TextFormat format = formatOf(style);
  // A field that grows with its text has no room to align it in.
  if (width == 0) format.align = TextAlign::Left;
  setDefaultTextFormat(format);
  setMultiline(multiline);
  setWordWrap(multiline);
  // A single line with a width but no height keeps the field's own box height.
  if (width > 0) setBox(width, height > 0 ? height : boxHeight());
  if (width == 0 || (height == 0 && multiline)) setAutoSize(AutoSize::Left);
  setAlpha(style.get("alpha").number(1));
  setText(text);
}
