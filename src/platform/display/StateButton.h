#pragma once

#include <memory>

#include "platform/display/DisplayContainer.h"

// A button of the display tree: looks for up, over and down, and its own hit shape. A missing look is the one
// for up, a missing hit shape the look itself.
class StateButton : public DisplayContainer {
 public:
  StateButton(std::shared_ptr<DisplayObject> up, std::shared_ptr<DisplayObject> over,
              std::shared_ptr<DisplayObject> down, std::shared_ptr<DisplayObject> hitShape);
  void setUp() override;

  std::shared_ptr<DisplayObject> up, over, down, hitShape;

  bool covers(Point local) const override;
  DisplayObject* hit(Point local) override;
  void stopAll() override;

 protected:
  void show(const std::shared_ptr<DisplayObject>& look);

 private:
  void onDown() { show(down); }
  void onUp() { show(up); }
  void onOver() { show(over); }
};
