#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Event.h"
#include "platform/display/DisplayContainer.h"

// The message box with a row of buttons. Whoever shows it closes it, from the handlers of its buttons.
class GenericDialog2 : public DisplayContainer {
 public:
  using Buttons = std::vector<std::shared_ptr<DisplayObject>>;
  GenericDialog2(std::string_view title, std::string_view text, Buttons buttons);  // one at least
  void setUp() override;

  // The handler gets the tap, whose current target is the button; its object is held weakly. `look` names
  // a piece of the button art.
  static std::shared_ptr<DisplayContainer> buildButton(std::string_view text, const Listener& onClick,
                                                       std::string_view look = "inst_White_Med");

  void show();
  void close();

 private:
  std::string _title, _message;
  Buttons _buttons;
};
