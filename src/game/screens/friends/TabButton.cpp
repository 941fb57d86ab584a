/*
 * Shows a masked picture whose brightness and height follow one active flag, applied first in
 * setUp and again with each call of activate.
 */
#include "game/screens/friends/TabButton.h"

#include "renderer/VortUtils.h"

TabButton::TabButton(std::shared_ptr<VortElement> picture, std::shared_ptr<VortImage> mask, bool active)
    : _picture(std::move(picture)), _mask(std::move(mask)), _active(active) {}

void TabButton::setUp() {
  addChild(_picture);
  VortUtils::applyMask(_picture.get(), _mask);
  activate(_active);
}

void TabButton::activate(bool active) {
  constexpr double Grey = 0xAA / 255.0, DrawnUpY = -5, Seconds = 0.3;
  _active = active;
  const double brightness = active ? 1 : Grey, y = active ? 0 : DrawnUpY;
  VortUtils::setObjectColor(_picture.get(), brightness, brightness, brightness);
  // Only a tab on the stage slides; elsewhere the height is set at once.
  onStage() ? _slide.moveTo(self(this), "y", y, Seconds, GenericEaser::ELASTIC) : setY(y);
}
