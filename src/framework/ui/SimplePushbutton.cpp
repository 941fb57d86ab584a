/*
 * Draws a button's three looks from its style and turns raw presses into clicks. setUp() settles
 * the size first, because the looks and the hit area are drawn from it, then hands over to
 * StateButton and adds the listeners. A press notes its time and, if SendRepeatEvents is set,
 * starts the repeat timer, which sends CLICK_REPEAT until the release. A click calls the click
 * listener, after a CLICK_INSTANT if it came soon and without movement in between.
 */
#include "framework/ui/SimplePushbutton.h"

#include <utility>

#include "framework/ui/RepeatTimer.h"
#include "framework/ui/SimpleEvent.h"
#include "framework/ui/SimpleStaticText.h"
#include "framework/ui/SimpleStyle.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Input.h"

namespace {
constexpr std::int32_t InstantClickMs = 500;
constexpr double LabelHeight = 20;
}  // namespace

SimplePushbutton::SimplePushbutton(double width, double height, std::string label, std::string_view style)
    : StateButton(nullptr, nullptr, nullptr, nullptr),
      _width(width),
      _height(height),
      _label(std::move(label)),
      _style(style) {}

void SimplePushbutton::setUp() {
  const Dict& style = SimpleStyle::getStylesheet(_style);
  // Measures the label only for a side given as 0: a text 60 px wide makes a button of 60 + 2 * 10
  // = 80 with the default padding. Without a label a 0 stays 0.
  if (!_label.empty() && (_width == 0 || _height == 0)) {
    const SimpleStaticText text(_label, 0, 0, style.get("labelstyle").text("buttontext"));
    if (_width == 0) _width = text.boxWidth() + 2 * style.get("paddinghorizontal").number(10);
    if (_height == 0) _height = text.boxHeight() + 2 * style.get("paddingvertical").number(4);
  }
  drawLooks();
  const auto area = make<Shape>();
  area->rectangle({0, 0, _width, _height}, {});
  hitShape = area;
  StateButton::setUp();

  _repeat = make<RepeatTimer>(Callback<>(bind(&SimplePushbutton::onRepeat)).weak());
  addEventListener("mouseDown", bind(&SimplePushbutton::onPress));
  addEventListener("mouseUp", bind(&SimplePushbutton::onRelease));
  // Removal while held ends the repeating as well, without waiting for a mouseUp.
  addEventListener("removedFromStage", bind(&SimplePushbutton::onRelease));
  addEventListener("mouseMove", bind(&SimplePushbutton::onMove));
  addEventListener("rollOut", _repeat->bind(&RepeatTimer::pause));
  addEventListener("rollOver", _repeat->bind(&RepeatTimer::resume));
  addEventListener("click", bind(&SimplePushbutton::onClick));
  addEventListener("doubleClick", bind(&SimplePushbutton::onDoubleClick));
}

void SimplePushbutton::setLabel(std::string label) {
  _label = std::move(label);
  drawLooks();
  // The new objects replace those in up, over and down, so the look on display has to be changed
  // too.
  show(up);
}

void SimplePushbutton::drawLooks() {
  up = drawLook("");
  over = drawLook("hover");
  down = drawLook("down");
}

std::shared_ptr<DisplayObject> SimplePushbutton::drawLook(std::string_view look) {
  const Dict& style = SimpleStyle::getStylesheet(_style);
  const auto drawn = make<DisplayContainer>();
  const auto box = make<Shape>();
  SimpleStyle::fill(*box, _width, _height, style, look);
  SimpleStyle::outline(*box, _width, _height, style, look);
  drawn->addChild(box);
  if (_label.empty()) return drawn;
  const auto text =
      make<SimpleStaticText>(_label, _width, LabelHeight, style.get("labelstyle").text("buttontext"));
  // Centres the label's 20 px: in a button 28 px high it starts at 4.
  text->setY((_height - LabelHeight) / 2);
  drawn->addChild(text);
  return drawn;
}

void SimplePushbutton::onPress(Event& event) {
  event.stopPropagation();
  _pressedAtMs = Platform::the().clock->runTimeMs();
  if (SendRepeatEvents) _repeat->press();
}

void SimplePushbutton::onRelease() {
  _repeat->release();
}

void SimplePushbutton::onRepeat() {
  dispatch(SimpleEvent::CLICK_REPEAT);
}

void SimplePushbutton::onClick(Event& event) {
  event.stopPropagation();
  // Taking the time out leaves none behind, so one press yields at most one CLICK_INSTANT.
  const auto pressedAtMs = std::exchange(_pressedAtMs, std::nullopt);
  if (pressedAtMs && Platform::the().clock->runTimeMs() - *pressedAtMs <= InstantClickMs) {
    dispatch(SimpleEvent::CLICK_INSTANT);
  }
  _clickListener();
}

void SimplePushbutton::onDoubleClick(Event& event) {
  event.stopPropagation();
}
