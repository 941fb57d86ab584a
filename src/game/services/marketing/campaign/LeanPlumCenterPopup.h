#pragma once

#include "game/services/marketing/campaign/LeanPlumInterstitial.h"

// A campaign message on a rounded panel in the middle of the screen. Without a button, a tap on it accepts.
class LeanPlumCenterPopup : public LeanPlumInterstitial {
 public:
  explicit LeanPlumCenterPopup(const ValueMap& vars);

 protected:
  std::shared_ptr<DisplayContainer> build(const std::shared_ptr<Bitmap>& image) override;

 private:
  int _width, _height;  // units, as the service has asked for them
};
