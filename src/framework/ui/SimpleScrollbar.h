#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/display/DisplayContainer.h"

class PointerEvent;
class RepeatTimer;
class SimplePushbutton;

// An upright scrollbar: arrows step, a press beside the thumb pages, the thumb is dragged. Tells
// SimpleEvent::SCROLLED at every change, SCROLLING and DONESCROLLING around a drag.
class SimpleScrollbar : public DisplayContainer {
 public:
  explicit SimpleScrollbar(double length, std::string_view style = "scrollbar");
  void setUp() override;

  double barWidth() const { return _width; }
  double ArrowIncrement = 1, PageIncrement = 10;

  void setRange(double min, double max);  // says nothing
  void setPos(double pos);
  double getPos() const { return _pos; }

 private:
  std::shared_ptr<SimplePushbutton> addPart(const char* name, double y);
  void placeThumb();

  void onUpArrow() { setPos(_pos - ArrowIncrement); }
  void onDownArrow() { setPos(_pos + ArrowIncrement); }
  void onPress(PointerEvent& event);
  void page();

  // From a press on the thumb or the bar on, the pointer belongs to the bar wherever it goes.
  void capturePointer();
  void onThumbPress(PointerEvent& event);
  void onMove(PointerEvent& event);
  void onRelease(Event& event);
  void endGesture();

  double _length, _width;
  std::string _style;
  double _min = 0, _max = 99, _pos = 0;
  std::shared_ptr<SimplePushbutton> _thumb;
  double _partHeight = 0;
  double _trackLength = 0;  // that the thumb's upper edge can travel

  std::shared_ptr<DisplayContainer> _capturedAt;  // the display's root during a gesture
  bool _dragging = false;
  double _dragStartPos = 0, _dragStartY = 0;  // px of the display
  std::shared_ptr<RepeatTimer> _paging;
};
