/*
 * Keeps a position between two bounds and shows it as a thumb between two arrow buttons. Arrows,
 * paging and ordinary dragging go through setPos(), which clamps, places the thumb and sends
 * SCROLLED. Paging and dragging also listen at the display's root from press to release, and
 * endGesture() takes those listeners off again, stops the paging timer and closes a drag with
 * DONESCROLLING. setUp() has to run before setRange() or setPos(), since both move the thumb it
 * makes.
 */
#include "framework/ui/SimpleScrollbar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/ui/RepeatTimer.h"
#include "framework/ui/SimpleEvent.h"
#include "framework/ui/SimplePushbutton.h"
#include "framework/ui/SimpleStyle.h"
#include "platform/display/Display.h"

namespace {
constexpr double DragMargin = 80;  // px beside the bar; farther away the drag is undone
}

SimpleScrollbar::SimpleScrollbar(double length, std::string_view style)
    : _length(length), _width(SimpleStyle::getStylesheet(style).get("width").number(16)), _style(style) {}

void SimpleScrollbar::setUp() {
  const auto track = make<Shape>();
  SimpleStyle::fill(*track, _width, _length, SimpleStyle::getStylesheet(_style));
  addChild(track);

  _partHeight = SimpleStyle::getStylesheet(_style + ".vthumb").get("height").number(16);
  // Both arrows and the thumb itself take a part's height each: a bar of 200 px with parts of 16
  // leaves 200 - 48 = 152.
  _trackLength = std::max(0.0, _length - 3 * _partHeight);
  const auto upArrow = addPart("uparrow", 0), downArrow = addPart("downarrow", _length - _partHeight);
  for (const char* const event : {"mouseDown", SimpleEvent::CLICK_REPEAT}) {
    upArrow->addEventListener(event, bind(&SimpleScrollbar::onUpArrow));
    downArrow->addEventListener(event, bind(&SimpleScrollbar::onDownArrow));
  }
  upArrow->SendRepeatEvents = downArrow->SendRepeatEvents = true;
  _thumb = addPart("vthumb", _partHeight);
  _thumb->addEventListener("mouseDown", bind(&SimpleScrollbar::onThumbPress));

  _paging = make<RepeatTimer>(Callback<>(bind(&SimpleScrollbar::page)).weak());
  addEventListener("mouseDown", bind(&SimpleScrollbar::onPress));
  addEventListener("rollOut", _paging->bind(&RepeatTimer::pause));
  addEventListener("rollOver", _paging->bind(&RepeatTimer::resume));
  addEventListener("removedFromStage", bind(&SimpleScrollbar::endGesture));
}

std::shared_ptr<SimplePushbutton> SimpleScrollbar::addPart(const char* name, double y) {
  const auto part = make<SimplePushbutton>(_width, _partHeight, "", _style + "." + name);
  part->setY(y);
  addChild(part);
  return part;
}

void SimpleScrollbar::setRange(double min, double max) {
  if (min > max) return;
  _min = min;
  _max = max;
  // The position itself isn't clamped here, only the thumb's place; the next setPos() brings the
  // value into the new range.
  placeThumb();
}

void SimpleScrollbar::setPos(double pos) {
  _pos = std::clamp(pos, _min, _max);
  placeThumb();
  dispatch(SimpleEvent::SCROLLED);
}

void SimpleScrollbar::placeThumb() {
  // An empty range would divide by zero, so the thumb stays at the top. Halfway through the range,
  // with 152 px of travel, it stands at 16 + 76 = 92.
  const double fraction = _max > _min ? (_pos - _min) / (_max - _min) : 0;
  _thumb->setY(_partHeight + std::clamp(std::trunc(fraction * _trackLength), 0.0, _trackLength));
}

// Paging. The parts keep their presses to themselves, so this one was beside them.

void SimpleScrollbar::onPress(PointerEvent& event) {
  event.stopPropagation();
  page();
  _paging->press();
  capturePointer();
}

void SimpleScrollbar::page() {
  if (!display()) return;
  const double y = globalToLocal(display()->pointer()).y;
  // Level with the thumb neither branch applies, so paging halts once the thumb has reached the
  // pointer.
  if (y > _thumb->y() + _partHeight) {
    setPos(_pos + PageIncrement);
  } else if (y < _thumb->y()) {
    setPos(_pos - PageIncrement);
  }
}

// Dragging.

void SimpleScrollbar::capturePointer() {
  if (!display()) return;
  _capturedAt = display()->root();
  _capturedAt->addEventListener("mouseMove", bind(&SimpleScrollbar::onMove), {.capture = true});
  _capturedAt->addEventListener("mouseUp", bind(&SimpleScrollbar::onRelease), {.capture = true});
}

void SimpleScrollbar::onThumbPress(PointerEvent& event) {
  capturePointer();
  _dragging = true;
  _dragStartY = event.stageY;
  _dragStartPos = std::trunc(_pos);
  dispatch(SimpleEvent::SCROLLING);
}

void SimpleScrollbar::onMove(PointerEvent& event) {
  // capturePointer() also serves paging, whose moves are left alone here.
  if (!_dragging) return;
  event.stopImmediatePropagation();
  const double x = globalToLocal({event.stageX, event.stageY}).x;
  if (x < -DragMargin || x > _width + DragMargin) {
    _pos = _dragStartPos;
    placeThumb();
  } else if (_trackLength > 0) {
    // Pixels become range units: with a range of 108 and 152 px of travel, 76 px move the position
    // by 54.
    setPos(_dragStartPos + (event.stageY - _dragStartY) * (_max - _min) / _trackLength);
  }
}

void SimpleScrollbar::onRelease(Event& event) {
  if (event.target != _thumb.get()) event.stopImmediatePropagation();  // the thumb has to change its look
  endGesture();
}

void SimpleScrollbar::endGesture() {
  if (const auto root = std::exchange(_capturedAt, nullptr)) {
    root->removeEventListener("mouseMove", bind(&SimpleScrollbar::onMove), true);
    root->removeEventListener("mouseUp", bind(&SimpleScrollbar::onRelease), true);
  }
  _paging->release();
  // The flag is cleared before the event goes out, and a gesture that was no drag sends none.
  if (std::exchange(_dragging, false)) dispatch(SimpleEvent::DONESCROLLING);
}
