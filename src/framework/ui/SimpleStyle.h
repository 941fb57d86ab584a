#pragma once

#include <string>
#include <string_view>

#include "framework/Dict.h"
#include "platform/display/Shape.h"

// Colours, sizes and fonts of the console's widgets, in one sheet. A widget is given the name of its style
// and reads what it needs from it, with a value of its own for what the style lacks.
class SimpleStyle {
 public:
  SimpleStyle() = delete;

  // A style's name, or names joined by points for a style inside another. Unknown: an empty style, and a line
  // in the log.
  static const Dict& getStylesheet(std::string_view selector);

  // The background and the border of a widget, the border's line inside its edge. `look` is put before the
  // keys: "hover" reads "hoverbgcolor", and "bgcolor" for want of it.
  static void fill(Shape& shape, double width, double height, const Dict& style, std::string_view look = "");
  static void outline(Shape& shape, double width, double height, const Dict& style,
                      std::string_view look = "");
};
