/*
 * Shows a growing list of coloured texts in a masked window beside a scrollbar. A change to the
 * list or the size leads to showEnd(), which makes the fields still lacking, sums their heights
 * and sets the bar's range and position. The bar answers setPos() with SCROLLED, and onScrolled()
 * then places the fields, so new texts, wheel and thumb share one path to the layout. Off the
 * stage showEnd() does nothing; addedToStage calls it again.
 */
#include "framework/ui/SimpleLog.h"

#include <algorithm>

#include "framework/ui/SimpleEvent.h"
#include "framework/ui/SimpleScrollbar.h"
#include "framework/ui/SimpleStaticText.h"
#include "framework/ui/SimpleStyle.h"
#include "platform/display/Input.h"

namespace {
constexpr std::size_t MaxItems = 1000;
constexpr int LinesPerPage = 10;
constexpr double Margin = 4;  // px between edge and texts
}  // namespace

SimpleLog::SimpleLog(double width, double height, std::string_view style)
    : _width(width), _height(height), _style(style) {}

void SimpleLog::setUp() {
  addEventListener("mouseWheel", bind(&SimpleLog::onWheel));
  addEventListener("addedToStage", bind(&SimpleLog::showEnd));
  draw();
}

void SimpleLog::setDims(double width, double height) {
  _width = width;
  _height = height;
  // Fields are as wide as the space left of the bar, so a new size makes them all stale; showEnd()
  // makes them again.
  for (Item& item : _items) item.field.reset();
  draw();
}

void SimpleLog::draw() {
  removeChildren();
  const Dict& style = SimpleStyle::getStylesheet(_style);
  const auto box = make<Shape>(), window = make<Shape>();
  SimpleStyle::fill(*box, _width, _height, style);
  SimpleStyle::outline(*box, _width, _height, style);
  window->rectangle({0, 0, _width, _height}, {});
  _shownFields = make<DisplayContainer>();
  _shownFields->setMask(window);

  _bar = make<SimpleScrollbar>(_height);
  _bar->setX(_width - _bar->barWidth());
  const SimpleStaticText line("", 0, 0, style.get("textstyle").text("bodytext"));
  _bar->ArrowIncrement = line.textHeight();
  _bar->PageIncrement = LinesPerPage * line.textHeight();
  _bar->addEventListener(SimpleEvent::SCROLLED, bind(&SimpleLog::onScrolled));
  _bar->addEventListener(SimpleEvent::SCROLLING, bind(&SimpleLog::onDragBegins));
  _bar->addEventListener(SimpleEvent::DONESCROLLING, bind(&SimpleLog::onDragEnds));

  addChild(box);
  addChild(_shownFields);
  addChild(_bar);
  showEnd();
}

void SimpleLog::addItem(std::string_view text, std::uint32_t color) {
  _items.push_back({std::string(text), color});
  if (_items.size() > MaxItems) _items.pop_front();
  showEnd();
}

void SimpleLog::clear() {
  _items.clear();
  showEnd();
}

std::string SimpleLog::getText() const {
  std::string text;
  for (const Item& item : _items) text += item.text + "\n";
  return text;
}

void SimpleLog::showEnd() {
  if (!onStage()) return;
  const std::string textStyle = SimpleStyle::getStylesheet(_style).get("textstyle").text("bodytext");
  double textHeight = 0;
  for (Item& item : _items) {
    if (!item.field) {
      item.field = make<SimpleStaticText>(item.text, _bar->x() - Margin, 0, textStyle);
      item.field->setTextFormat({.color = item.color});
    }
    textHeight += item.field->textHeight();
  }
  // Texts of 300 px in a log 200 px high give 300 + 8 - 200 = 108; texts that fit give 0.
  const double end = std::max(0.0, textHeight + 2 * Margin - _height);
  _bar->setRange(0, end);
  // Even a pinned log calls setPos(), since its SCROLLED event lays out the fields.
  _bar->setPos(_pinned ? _bar->getPos() : end);
}

void SimpleLog::onScrolled() {
  _shownFields->removeChildren();
  double y = Margin - _bar->getPos();
  for (const Item& item : _items) {
    const double height = item.field->textHeight();
    // Hidden fields aren't added but still count in y, which starts at 4 - 108 = -104 for a
    // position of 108.
    if (y + height > 0 && y < _height) {
      item.field->setX(Margin - TextField::Gutter);
      item.field->setY(y - TextField::Gutter);
      _shownFields->addChild(item.field);
    }
    y += height;
  }
}

void SimpleLog::onWheel(PointerEvent& event) {
  _bar->setPos(_bar->getPos() - event.wheelDelta * _bar->ArrowIncrement);
}
