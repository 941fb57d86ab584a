/*
 * Draws a sign into a texture of its own and moves it as a button in the layer that holds the
 * dialog, not in the dialog itself. riseAbove brings it up and, if urgent, sets it wiggling; sink
 * takes it down and ends in cleanup, which frees the texture.
 */
#include "game/screens/tournament/RisingSign.h"

#include "framework/AppBase.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Moves the sign to the origin, so a caller who needs its x must read it beforehand.
std::shared_ptr<VortImage> pictureAtOrigin(const std::shared_ptr<DisplayObject>& sign) {
  sign->setX(0);
  sign->setY(0);
  return make<VortImage>(VortUtils::displayObjectToTexture(sign));
}

}  // namespace

RisingSign::RisingSign(const std::shared_ptr<DisplayObject>& sign, double left, const Listener& onClick)
    : ButtonBase(pictureAtOrigin(sign), nullptr, onClick) {
  setX(left);
}

void RisingSign::setUp() {
  ButtonBase::setUp();
  name = "continue";
  // Makes up for the pivot: with left 50 and an offset of 80, x becomes 130 and the left edge
  // stays at 50.
  setX(x() + offsetX());
}

void RisingSign::riseAbove(VortElement& dialog, double restY, bool isUrgent) {
  constexpr double Seconds = 0.3;
  VortElementContainer* const layer = dialog.parent();
  if (!layer) return;
  layer->addChildAt(self(this), layer->getChildIndex(&dialog) + 1);  // under whatever has opened meanwhile
  setY(AppBase::ScreenHeight);
  _slide.moveTo(self(this), "y", restY, Seconds, GenericEaser::BOUNCE,
                isUrgent ? Callback<>(bind(&RisingSign::startUrging)) : nullptr);
}

// It swings about the foot of its post.
void RisingSign::startUrging() {
  constexpr double FootY = 150, EverySeconds = 2;
  // Moves the pivot without moving the picture: y 500 with offset 60 becomes y 590 with offset
  // 150, and the top stays at 440.
  setY(y() + FootY - offsetY());
  setOffsetY(FootY);
  TimeMan::callAfter(bind(&RisingSign::wiggle), EverySeconds, 0);
}

void RisingSign::wiggle() {
  constexpr double Angle = 4, Seconds = 0.6;
  GenericEaser::wiggle(self(this), Angle, Seconds);
}

void RisingSign::sink() {
  constexpr double Seconds = 0.2, Below = 10;
  interactive = false;
  if (!onStage()) return cleanup();
  // Otherwise a slide still on its way up would compete with the easing for y.
  _slide.halt();
  // Adding offsetY brings the top edge, not the pivot, to 10 units below the screen.
  GenericEaser::ease(self(this), Seconds, GenericEaser::ACCEL, bind(&RisingSign::cleanup))
      ->addProp("y", y(), AppBase::ScreenHeight + offsetY() + Below);
}

void RisingSign::cleanup() {
  TimeMan::cancelCall(bind(&RisingSign::wiggle));
  ButtonBase::cleanup();
  _bg->texture()->Atlas.dispose();
  // Comes last, since the layer may hold the last reference to the sign.
  removeFromParent();
}
