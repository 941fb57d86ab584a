#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>

#include "platform/display/DisplayContainer.h"

class PointerEvent;
class SimpleScrollbar;
class SimpleStaticText;

// Coloured texts below one another with a scrollbar, the newest in sight. Keeps the latest thousand.
class SimpleLog : public DisplayContainer {
 public:
  SimpleLog(double width, double height, std::string_view style = "log");
  void setUp() override;

  void addItem(std::string_view text, std::uint32_t color);
  void clear();
  void setDims(double width, double height);
  std::string getText() const;

 private:
  // Each text is a field of its own, so that a new one costs the same however long the log is. Fields are
  // made once the log is shown.
  struct Item {
    std::string text;
    std::uint32_t color;
    std::shared_ptr<SimpleStaticText> field = nullptr;
  };

  void draw();
  void showEnd();
  void onScrolled();
  void onDragBegins() { _pinned = true; }
  void onDragEnds() { _pinned = false; }
  void onWheel(PointerEvent& event);

  double _width, _height;
  std::string _style;
  std::deque<Item> _items;
  std::shared_ptr<DisplayContainer> _shownFields;
  std::shared_ptr<SimpleScrollbar> _bar;  // its position: px that lie above the upper edge
  bool _pinned = false;                   // the reader holds the thumb: new texts don't pull the log away
};
