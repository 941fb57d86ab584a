#pragma once

#include <memory>
#include <vector>

#include "framework/AppBase.h"
#include "framework/SeededRand.h"
#include "framework/UpdateEvent.h"
#include "renderer/elements/VortElementContainer.h"

class VortImage;

// The deep layer of clouds between the sky of the title and the course: three screens high, from just below
// the display. The view falls through it; then it drifts apart and is gone for good. Its clouds stand at the
// same places on every run.
class Clouds : public VortElementContainer {
 public:
  static constexpr int Height = 3 * AppBase::ScreenHeight;

  void setUp() override;
  void depart(const Callback<>& onGone);

 private:
  void addSky();
  void addBanks();
  void addClouds(const std::vector<Point>& places, const std::shared_ptr<VortTexture>& texture);
  void drift(UpdateEvent& event);
  void fadeAway();
  void leave();

  SeededRand _random{1234567};
  std::vector<std::shared_ptr<VortImage>> _lowClouds;  // they drift
  Callback<> _onGone;
};
