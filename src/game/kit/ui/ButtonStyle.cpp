/*
 * Holds the table of button styles, built during static initialisation. Each row joins a picture
 * name with the lettering and filters of the label, a scale and a kind, which Button reads when it
 * sets itself up. The constructor also enters the picture name in a shared list, and from that
 * list Button builds its atlas, so a new row brings its picture along.
 */
#include "game/kit/ui/ButtonStyle.h"

#include <algorithm>
#include <utility>

#include "game/kit/assets/TextStyles.h"

// Letter size, then colour. Each style copies its lettering, so rows can share these.
const ButtonStyle::Lettering ButtonStyle::Standard = {34, 0xFFFFD0};
const ButtonStyle::Lettering ButtonStyle::Large = {42, 0xFFFFD0};
const ButtonStyle::Lettering ButtonStyle::Black = {34, 0x000000};

namespace {

// Black unless a row gives a colour, as the white pictures do.
Filters shadow(std::uint32_t color = 0) {
  return {
      DropShadowFilter{.distance = 2, .color = color, .alpha = 0.6, .blurX = 2, .blurY = 2, .strength = 5}};
}
Filters glow(std::uint32_t color, double strength = 10) {
  return {GlowFilter{.color = color, .blurX = 5, .blurY = 5, .strength = strength}};
}
constexpr std::uint32_t Green = 0x0E7F00, Orange = 0xE62E00, White = 0xFFFFFF, Grey = 0x333333;

}  // namespace

// Picture, lettering and filters of the label, scale of the picture.
// clang-format off
const ButtonStyle ButtonStyle::GreenXLarge  {"inst_Green_Big",     Large,    glow(Green), 1.12, 1.25};
// Same picture as GreenMed, but stretched: 200 by 80 becomes 224 by 100. The letters don't stretch
// with it, so they have a larger size of their own.
const ButtonStyle ButtonStyle::GreenLarge   {"inst_Green_Med",     Large,    glow(Green), 1.12, 1.25};
const ButtonStyle ButtonStyle::GreenBig     {"inst_Green_Big",     Standard, glow(Green)};
const ButtonStyle ButtonStyle::GreenMed     {"inst_Green_Med",     Standard, glow(Green)};
// Kind::Circle makes Button move the label 6 units left of the middle instead of 3.
const ButtonStyle ButtonStyle::GreenCircle  {"inst_Green_Circle",  Standard, shadow(), 1, 1, Kind::Circle};
const ButtonStyle ButtonStyle::GreenX       {"inst_Green_X",       Standard, shadow()};
const ButtonStyle ButtonStyle::RedX         {"inst_Red_X",         Standard, shadow()};
// Kind::CheckBox makes Button::setUp add a mark in place of a label, so the lettering of this row
// doesn't show.
const ButtonStyle ButtonStyle::CheckBox     {"inst_Check_Box",     Standard, shadow(), 1, 1, Kind::CheckBox};
// Button::addCheck takes this row's picture as the mark for CheckBox.
const ButtonStyle ButtonStyle::GreenCheck   {"inst_Green_Check",   Standard, shadow()};
const ButtonStyle ButtonStyle::OrangeXLarge {"inst_Orange_Big",    Large,    glow(Orange), 1.12, 1.25};
const ButtonStyle ButtonStyle::OrangeLarge  {"inst_Orange_Med",    Large,    glow(Orange), 1.12, 1.25};
const ButtonStyle ButtonStyle::OrangeBig    {"inst_Orange_Big",    Standard, glow(Orange)};
const ButtonStyle ButtonStyle::OrangeMed    {"inst_Orange_Med",    Standard, glow(Orange)};
const ButtonStyle ButtonStyle::OrangeCircle {"inst_Orange_Circle", Standard, shadow(), 1, 1, Kind::Circle};
// Unlike the large green and orange styles, the white ones keep scale 1; just the letters grow,
// from 34 to 42.
const ButtonStyle ButtonStyle::WhiteXLarge  {"inst_White_Big",     Large,    shadow(White)};
const ButtonStyle ButtonStyle::WhiteLarge   {"inst_White_Med",     Large,    shadow(White)};
const ButtonStyle ButtonStyle::WhiteBig     {"inst_White_Big",     Black,    shadow(White)};
const ButtonStyle ButtonStyle::WhiteMed     {"inst_White_Med",     Black,    shadow(White)};
const ButtonStyle ButtonStyle::White2Big    {"inst_White_Big",     Standard, glow(Grey)};
const ButtonStyle ButtonStyle::White2Med    {"inst_White_Med",     Standard, glow(Grey, 100)};
const ButtonStyle ButtonStyle::BackToMap    {"inst_backToMap",     Standard, shadow(), 1, 1, Kind::Circle};
const ButtonStyle ButtonStyle::Replay       {"inst_Replay",        Standard, shadow(), 1, 1, Kind::Circle};
// clang-format on

ButtonStyle::ButtonStyle(std::string textureName, const Lettering& lettering, Filters textFilters,
                         double scaleX, double scaleY, Kind kind)
    : _textureName(std::move(textureName)),
      _lettering(lettering),
      _textFilters(std::move(textFilters)),
      _scaleX(scaleX),
      _scaleY(scaleY),
      _kind(kind) {
  auto& names = textureNames();
  // Rows may share a picture: GreenXLarge and GreenBig both name inst_Green_Big, which is listed
  // once.
  if (std::find(names.begin(), names.end(), _textureName) == names.end()) names.push_back(_textureName);
}

// Being local to the function, the list is created by the first constructor that asks for it,
// whatever the order of static initialisation.
std::vector<std::string>& ButtonStyle::textureNames() {
  static std::vector<std::string> names;
  return names;
}

// Put together on each call, so the table doesn't depend on the font name being initialised before
// it.
TextFormat ButtonStyle::textFormat() const {
  return {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = _lettering.size, .color = _lettering.color};
}
