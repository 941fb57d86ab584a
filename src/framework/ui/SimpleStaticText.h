#pragma once

#include <string_view>

#include "platform/display/TextField.h"

class Dict;

// A text in one of the widgets' styles. Without a width the field is as large as its text; with a width alone
// a text of several lines decides the height.
class SimpleStaticText : public TextField {
 public:
  explicit SimpleStaticText(std::string_view text, double width = 0, double height = 0,
                            std::string_view style = "text");

  static TextFormat formatOf(const Dict& style);
};
