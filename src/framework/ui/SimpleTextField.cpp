/*
 * Puts an input field between a background and a border and turns four keys into events. onKey()
 * lets a key pass untouched while the field isn't Active or when its character is listed in
 * EventPassthroughCodes; it stops any other key, including those that cause no event.
 */
#include "framework/ui/SimpleTextField.h"

#include <algorithm>

#include "framework/ui/SimpleEvent.h"
#include "framework/ui/SimpleStaticText.h"
#include "framework/ui/SimpleStyle.h"
#include "platform/display/Display.h"

SimpleTextField::SimpleTextField(double width, double height, std::string_view style)
    : _width(width), _height(height), _style(style) {}

void SimpleTextField::setUp() {
  const Dict& style = SimpleStyle::getStylesheet(_style);
  const Dict& textStyle = SimpleStyle::getStylesheet(style.get("textstyle").text("text"));
  Text->setDefaultTextFormat(SimpleStaticText::formatOf(textStyle));
  Text->setAlpha(textStyle.get("alpha").number(1));
  Text->setBox(_width, _height);
  Text->setInput(true);

  const auto background = make<Shape>(), border = make<Shape>();
  SimpleStyle::fill(*background, _width, _height, style);
  SimpleStyle::outline(*border, _width, _height, style);
  // The border lies above the text and would otherwise catch the clicks meant for it.
  border->mouseEnabled = false;
  addChild(background);
  addChild(Text);
  addChild(border);
  addEventListener("keyDown", bind(&SimpleTextField::onKey));
}

void SimpleTextField::setTextColor(std::uint32_t color) {
  Text->setDefaultTextFormat({.color = color});
  // The default format is for text still to come, this one for what is there already.
  Text->setTextFormat({.color = color});
}

void SimpleTextField::onKey(KeyEvent& event) {
  if (!Active) return;
  const auto& passed = EventPassthroughCodes;
  // Goes by the character, the switch below by the key.
  if (std::find(passed.begin(), passed.end(), event.charCode) != passed.end()) return;
  event.stopPropagation();
  switch (event.keyCode) {
    case key::Enter:
      return dispatch(SimpleEvent::ENTER);
    case key::Tab:
      return dispatch(SimpleEvent::TAB);
    case key::Up:
      return dispatch(SimpleEvent::UP);
    case key::Down:
      return dispatch(SimpleEvent::DOWN);
    default:
      return;
  }
}
