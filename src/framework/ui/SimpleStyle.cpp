/*
 * Holds the widgets' sheet as nested maps and draws boxes from it. The small functions above
 * sheet() each build one kind of style, sheet() joins them once, and getStylesheet() finds a style
 * in it by name, as in "scrollbar.vthumb". fill() and outline() read their values through
 * lookValue(), which tries the key of the look before the plain one, and fall back on numbers of
 * their own where the style has neither.
 */
#include "framework/ui/SimpleStyle.h"

#include <initializer_list>

#include "framework/Console.h"

namespace {

using Entry = std::pair<const char*, Value>;

ValueMap style(std::initializer_list<Entry> entries) {
  ValueMap map;
  for (const auto& [key, value] : entries) map.append(key, value);
  return map;
}

ValueMap textStyle(double size, const char* align, bool multiline) {
  return style({{"font", "Arial"},
                {"color", 0xFFFFFF},
                {"alpha", 1},
                {"size", size},
                {"align", align},
                {"multiline", multiline}});
}

ValueMap boxStyle(int color, int border) {
  return style(
      {{"bgcolor", color}, {"bgalpha", 1}, {"bordercolor", border}, {"borderwidth", 2}, {"borderalpha", 1}});
}

ValueMap textBoxStyle(const char* text) {
  ValueMap box = boxStyle(0xDDDDDD, 0x000000);
  // The text style is kept by name, and the widget that reads it makes a second getStylesheet()
  // call.
  box["textstyle"] = text;
  return box;
}

// The three looks differ in colours; the border is thicker and half clear under the pointer.
struct ButtonColors {
  // Filled by position: three backgrounds, then three borders, each as normal, hover, down.
  int color, hoverColor, downColor;
  int border, hoverBorder, downBorder;
};

ValueMap buttonStyle(const ButtonColors& colors) {
  // Keys left out are shared by the looks: there is no "downborderwidth", so a pressed button
  // takes the 2 of "borderwidth".
  return style({{"bgalpha", 1},
                {"bgcolor", colors.color},
                {"hoverbgcolor", colors.hoverColor},
                {"downbgcolor", colors.downColor},
                {"bordercolor", colors.border},
                {"hoverbordercolor", colors.hoverBorder},
                {"downbordercolor", colors.downBorder},
                {"borderwidth", 2},
                {"hoverborderwidth", 4},
                {"borderalpha", 1},
                {"hoverborderalpha", 0.5}});
}

ValueMap scrollbarStyle() {
  // The arrows and the thumb share one look; they are separate entries so that each is found under
  // its own name, as in "scrollbar.uparrow".
  ValueMap part = buttonStyle({0xEEEEEE, 0xAAAAAA, 0x888888, 0x000000, 0x000000, 0x000000});
  part["height"] = 16;
  return style({{"bgcolor", 0xAAAAAA},
                {"bgalpha", 1},
                {"width", 16},
                {"uparrow", part},
                {"downarrow", part},
                {"vthumb", part}});
}

ValueMap buttonWithLabelStyle() {
  ValueMap button = buttonStyle({0xA0A0FF, 0xC0C0FF, 0x7070FF, 0xFFFFFF, 0xFFFF00, 0xFFFFFF});
  button["labelstyle"] = "buttontext";
  button["paddinghorizontal"] = 10;
  button["paddingvertical"] = 4;
  return button;
}

const Dict& sheet() {
  // Built at the first call and kept for the whole run, so the references that getStylesheet()
  // gives out stay valid.
  static const Dict sheet(style({{"text", textStyle(12, "left", false)},
                                 {"buttontext", textStyle(12, "center", false)},
                                 {"bodytext", textStyle(12, "left", true)},
                                 {"mobilebodytext", textStyle(20, "left", true)},
                                 {"log", textBoxStyle("bodytext")},
                                 {"mobilelog", textBoxStyle("mobilebodytext")},
                                 {"textfield", textBoxStyle("text")},
                                 {"panel", boxStyle(0xB0B0B0, 0xFFFFFF)},
                                 {"scrollpane", style({{"scrollbarstyle", "scrollbar"}})},
                                 {"button", buttonWithLabelStyle()},
                                 {"scrollbar", scrollbarStyle()}}));
  return sheet;
}

const Value& lookValue(const Dict& style, std::string_view look, std::string_view key) {
  const Value& own = style.get(std::string(look) + std::string(key));
  return own.isNone() ? style.get(key) : own;
}

}  // namespace

const Dict& SimpleStyle::getStylesheet(std::string_view selector) {
  const Dict* const found = selector.empty() ? nullptr : sheet().group(selector);
  if (found) return *found;
  Console::error("Couldn't find stylesheet: " + std::string(selector));
  // Static, because a reference to it is returned; a value read from it falls to the reader's
  // default.
  static const Dict Empty{ValueMap()};
  return Empty;
}

void SimpleStyle::fill(Shape& shape, double width, double height, const Dict& style, std::string_view look) {
  const auto color = static_cast<std::uint32_t>(lookValue(style, look, "bgcolor").number(0xA0A0FF));
  const double alpha = lookValue(style, look, "bgalpha").number(1);
  if (alpha > 0) shape.rectangle({0, 0, width, height}, {.color = color, .alpha = alpha});
}

void SimpleStyle::outline(Shape& shape, double width, double height, const Dict& style,
                          std::string_view look) {
  const double thickness = lookValue(style, look, "borderwidth").number(2);
  if (thickness <= 0) return;
  const auto color = static_cast<std::uint32_t>(lookValue(style, look, "bordercolor").number(0xFFFFFF));
  // The path moves in by half the thickness to keep the line within the edge: 100 by 28 px with a
  // line of 2 gives 98 by 26, starting at 1, 1.
  shape.outline(
      {thickness / 2, thickness / 2, width - thickness, height - thickness},
      {.thickness = thickness, .color = color, .alpha = lookValue(style, look, "borderalpha").number(1)});
}
