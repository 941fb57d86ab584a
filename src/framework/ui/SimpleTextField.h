#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/display/DisplayContainer.h"
#include "platform/display/TextField.h"

class KeyEvent;

// A line to type into. Enter, Tab, Up and Down become SimpleEvents; while it has the focus no key that it
// hears goes any further.
class SimpleTextField : public DisplayContainer {
 public:
  SimpleTextField(double width, double height, std::string_view style = "textfield");
  void setUp() override;

  const std::shared_ptr<TextField> Text = make<TextField>();
  bool Active = true;
  std::vector<int> EventPassthroughCodes;  // characters whose keys go on to others

  const std::string& getInput() const { return Text->text(); }
  void clear() { Text->setText(""); }
  void setTextColor(std::uint32_t color);

 private:
  void onKey(KeyEvent& event);

  double _width, _height;
  std::string _style;
};
