/*
 * Puts a small grey panel on the KestrinTarvo singleton with a message, an optional line to type
 * into and two buttons. The static functions confirm and ask build the same dialog and differ in
 * the input line; setUp lays out the parts, and a tap on OK hands the typed text to the callback.
 * Nothing waits for the answer: the command that asks returns at once.
 */
#include "game/app/console/DebugDialog.h"

#include <utility>

#include "framework/Console.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/display/Shape.h"
#include "platform/display/TextField.h"

namespace {

constexpr double PanelWidth = 300, PanelHeight = 200, PanelMargin = 10;
constexpr double FieldWidth = PanelWidth - 2 * PanelMargin, FieldHeight = 30, ChoiceWidth = 120;
// Laid out from the bottom up: the buttons start at 200 - 10 - 30 = 160 and the input line at 160
// - 10 - 30 = 120, which leaves the message a height of 110 below the margin.
constexpr double ChoicesY = PanelHeight - PanelMargin - FieldHeight,
                 InputY = ChoicesY - PanelMargin - FieldHeight;

std::shared_ptr<TextField> addField(DisplayContainer& panel, const std::string& text, const Rect& box) {
  const auto field = make<TextField>();
  field->setDefaultTextFormat({.font = "_sans", .size = 20, .color = 0x000000, .align = TextAlign::Center});
  field->setBox(box.width, box.height);
  field->setX(box.x);
  field->setY(box.y);
  field->setText(text);
  panel.addChild(field);
  return field;
}

}  // namespace

void DebugDialog::confirm(const std::string& message, const Callback<>& onOK) {
  // The dialog knows one kind of answer, with a text; the wrapper drops that text, which is empty
  // here anyway.
  KestrinTarvo::Singleton->addChild(make<DebugDialog>(message, false, [onOK] { onOK(); }));
}

void DebugDialog::ask(const std::string& message, const Answer& onOK) {
  KestrinTarvo::Singleton->addChild(make<DebugDialog>(message, true, onOK));
}

DebugDialog::DebugDialog(std::string message, bool hasInput, Answer onOK)
    : _message(std::move(message)), _hasInput(hasInput), _onOK(std::move(onOK)) {}

void DebugDialog::setUp() {
  constexpr Point Place{362, 100};
  constexpr std::uint32_t LightGrey = 0xCCCCCC, White = 0xFFFFFF;
  Console::hide();  // it would cover the question
  setX(Place.x);
  setY(Place.y);
  const auto panel = make<Shape>();
  panel->rectangle({0, 0, PanelWidth, PanelHeight}, {.color = LightGrey});
  addChild(panel);

  const auto message =
      addField(*this, _message, {PanelMargin, PanelMargin, FieldWidth, InputY - PanelMargin});
  message->setMultiline(true);
  message->setWordWrap(true);
  if (_hasInput) {
    _input = addField(*this, "", {PanelMargin, InputY, FieldWidth, FieldHeight});
    _input->name = "Input";
    _input->setInput(true);
    _input->setBackground(White);
  }
  addButton("OK", PanelMargin, bind(&DebugDialog::onOK));
  addButton("Cancel", PanelWidth - PanelMargin - ChoiceWidth, bind(&DebugDialog::close));
}

void DebugDialog::addButton(const std::string& label, double x, const Listener& onTap) {
  const auto button = addField(*this, label, {x, ChoicesY, ChoiceWidth, FieldHeight});
  button->name = label + "Button";
  button->setBorder(true);
  button->addEventListener("click", onTap);
}

void DebugDialog::onOK() {
  close();
  // Without an input line there is no field to read, so the answer is an empty text.
  _onOK(_input ? _input->text() : "");
}

void DebugDialog::close() {
  removeFromParent();
}
