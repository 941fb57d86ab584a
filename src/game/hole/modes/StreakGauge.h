#pragma once

#include <array>
#include <memory>

#include "framework/UpdateEvent.h"
#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class VortEmitter;
class VortImage;

// The picture of the streak meter: a grey card between two pylons that fills with colour from below,
// lightning crackling along the edge. Its origin is the middle of the card.
class StreakGauge : public VortElementContainer {
 public:
  static constexpr double CardWidth = 92, CardHeight = 128;

  void setUp() override;

  // Levels go from 0 to 1. Either call ends a running motion where it is, without its callback.
  void setLevel(double level);
  // onDone comes at once when the level is there. Falling is faster than rising.
  void moveLevel(double level, double unitsPerSecond, const Callback<>& onDone);
  bool isMoving() const { return _isMoving; }
  void finishMotion();  // now, with its callback

  void startLightning();
  void stopLightning();
  void startGlow();
  void letGlowEnd() { _glowGoesOn = false; }  // after the pulse that runs
  void stopGlow();
  void burst();

 private:
  void addCard();
  void addLightning();
  void addPylons();
  double level() const;
  void onLightningUpdate(UpdateEvent& event);
  void showNextZap();
  void pulseGlow();
  void onGlowPulsed();
  void burstAtPylon(double x);

  std::shared_ptr<VortImage> _greyCard, _mask;
  std::weak_ptr<GenericEaser> _motion;
  bool _isMoving = false;

  std::shared_ptr<VortElementContainer> _lightning;
  std::array<std::shared_ptr<VortImage>, 5> _zaps;
  std::size_t _zap = 0;
  double _secondsToNextZap = 0;
  std::shared_ptr<VortEmitter> _sparks;

  std::shared_ptr<VortElementContainer> _glow;
  std::weak_ptr<GenericEaser> _glowPulse;
  bool _isGlowing = false, _glowGoesOn = false;
};
