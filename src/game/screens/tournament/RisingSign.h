#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "game/kit/ui/ButtonBase.h"

class DisplayObject;

// The big button of a tournament screen: a sign on a post that comes up from below the screen, apart from its
// dialog. It frees its picture when it has sunk.
class RisingSign : public ButtonBase {
 public:
  // The sign is taken out of its art. left: of its place on the screen.
  RisingSign(const std::shared_ptr<DisplayObject>& sign, double left, const Listener& onClick);
  void setUp() override;

  // An urgent sign wiggles from then on.
  void riseAbove(VortElement& dialog, double restY, bool isUrgent);
  void sink();
  void cleanup() override;

 private:
  void startUrging();
  void wiggle();

  Motion _slide;
};
