#pragma once

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

// The way back from the prize wheel: a sign in the upper left corner that is pulled up during a spin. It
// raises "click", and is `interactive` only while it hangs in its place.
class WheelCloseButton : public VortElementContainer {
 public:
  void setUp() override;

  void slideIn();
  void slideOut();
  void press();

 private:
  void takeTaps() { interactive = true; }

  Motion _slide;
};
