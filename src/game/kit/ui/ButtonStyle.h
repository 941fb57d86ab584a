#pragma once

#include <string>
#include <vector>

#include "platform/display/Filter.h"
#include "platform/display/TextFormat.h"

// How a Button looks: its picture and the lettering of its label. The styles are a table in the source.
class ButtonStyle {
 public:
  static const ButtonStyle GreenXLarge, GreenLarge, GreenBig, GreenMed, GreenCircle, GreenX;
  static const ButtonStyle RedX, CheckBox, GreenCheck;
  static const ButtonStyle OrangeXLarge, OrangeLarge, OrangeBig, OrangeMed, OrangeCircle;
  static const ButtonStyle WhiteXLarge, WhiteLarge, WhiteBig, WhiteMed, White2Big, White2Med;
  static const ButtonStyle BackToMap, Replay;

  const std::string& textureName() const { return _textureName; }
  TextFormat textFormat() const;
  const Filters& textFilters() const { return _textFilters; }
  double scaleX() const { return _scaleX; }  // of the picture
  double scaleY() const { return _scaleY; }
  bool isCircle() const { return _kind == Kind::Circle; }
  bool isCheckbox() const { return _kind == Kind::CheckBox; }

  // The pictures of all styles, each once.
  static const std::vector<std::string>& getTextureNames() { return textureNames(); }

 private:
  enum class Kind { Plain, Circle, CheckBox };
  struct Lettering {
    double size;
    std::uint32_t color;
  };
  static const Lettering Standard, Large, Black;

  ButtonStyle(std::string textureName, const Lettering& lettering, Filters textFilters, double scaleX = 1,
              double scaleY = 1, Kind kind = Kind::Plain);
  static std::vector<std::string>& textureNames();

  std::string _textureName;
  Lettering _lettering;
  Filters _textFilters;
  double _scaleX, _scaleY;
  Kind _kind;
};
