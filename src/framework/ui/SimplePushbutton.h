#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Event.h"
#include "platform/display/StateButton.h"

class RepeatTimer;

// A flat button with a border. Nothing below it hears of its presses.
class SimplePushbutton : public StateButton {
 public:
  // A size of 0 follows from the label.
  SimplePushbutton(double width, double height, std::string label = "", std::string_view style = "button");
  void setUp() override;

  void setLabel(std::string label);  // the button keeps its size

  bool SendRepeatEvents = false;  // SimpleEvent::CLICK_REPEAT while it is held
  void setClickListener(Callback<> listener) { _clickListener = std::move(listener); }

 private:
  void drawLooks();
  std::shared_ptr<DisplayObject> drawLook(std::string_view look);

  void onPress(Event& event);
  void onRelease();
  void onMove() { _pressedAtMs.reset(); }
  void onClick(Event& event);
  void onDoubleClick(Event& event);
  void onRepeat();

  double _width, _height;
  std::string _label, _style;
  Callback<> _clickListener;
  std::optional<std::int64_t> _pressedAtMs;  // run time; none once the pointer has moved
  std::shared_ptr<RepeatTimer> _repeat;
};
