#pragma once

#include <memory>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

class BezierTranslate;
class VortMovie;

// The darezo who drives the prize wheel: he jumps in, runs for a second, and is flung off the screen as a
// ball. There he stays until `startIdle`. His frames are drawn for a mirrored container.
class Darezo : public VortElementContainer {
 public:
  static constexpr std::string_view STATE_IDLE = "STATE_IDLE",
                                    STATE_JUMPING_TO_WHEEL = "STATE_JUMPING_TO_WHEEL",
                                    STATE_RUNNING_IN_WHEEL = "STATE_RUNNING_IN_WHEEL",
                                    STATE_ANIMATING_OFF_SCREEN = "STATE_ANIMATING_OFF_SCREEN";

  void setUp() override;

  void startIdle();
  void startJump();
  void startRunningOnWheel();
  void startAnimatingOffScreen();
  std::string_view getState() const { return _state; }

 private:
  void setState(std::string_view state);
  void flyOff();

  std::string_view _state;
  std::shared_ptr<VortImage> _darezoShadow, _darezoRoll;
  std::shared_ptr<VortMovie> _darezoIdle, _darezoJump, _darezoRun;
  Motion _shadowFade, _rolling, _bouncing;
  std::weak_ptr<BezierTranslate> _flight;
};
