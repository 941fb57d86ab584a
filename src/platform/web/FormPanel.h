#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/data/FormEncoding.h"
#include "platform/display/DisplayContainer.h"
#include "platform/web/Form.h"

class KeyEvent;
class Shape;
class TextField;

// Shows a Form as a white card, in the plain look of a device and not in the game's. Fields and buttons are
// nodes of their names. The first field takes the keys when the panel comes onto the display.
class FormPanel : public DisplayContainer {
 public:
  using Handler = Callback<const std::string&, const FormFields&>;  // the button's name, and all values

  FormPanel(Form form, const Handler& onButton);  // holds the handler's object weakly
  void setUp() override;

  void centerIn(const Rect& px);

 protected:
  void stageChanged(bool onStage) override;

 private:
  class Input;
  struct Lettering;

  void addLine(const std::string& text, const Lettering& lettering);
  void addField(const Form::Field& field);
  void addButtons();
  void onButton(Event& click);
  void onKey(KeyEvent& event);
  void submit(const std::string& button);

  Form _form;
  Handler _onButton;
  std::shared_ptr<Shape> _card;
  std::vector<std::shared_ptr<Input>> _inputs;
  double _bottom = 0;  // of what is laid out so far
};
