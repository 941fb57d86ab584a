/*
 * Throws a picture up and to the right with random speed and spin, and lets gravity bring it down,
 * one step a frame from `setUp` on.
 */
#include "game/screens/wheel/FlyingPrize.h"

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"

FlyingPrize::FlyingPrize(std::shared_ptr<VortTexture> texture, Point from)
    : VortImage(std::move(texture)), _from(from) {}

void FlyingPrize::setUp() {
  name = "flyingPrize";
  interactive = false;
  center();
  setX(_from.x);
  setY(_from.y);
  setRotation(Util::randSpread(180));
  // Up is negative. At 1200 it rises for 0.6 seconds, about 360 units.
  _speed = {Util::randRange(200, 300), -Util::randRange(600, 1200)};
  _spin = Util::randRange(360, 1080);
  TimeMan::frameListen(bind(&FlyingPrize::fly));
}

void FlyingPrize::fly(UpdateEvent& event) {
  constexpr double Gravity = 2000;
  const double seconds = event.UpdateIdealDelta;
  setX(x() + _speed.x * seconds);
  setY(y() + _speed.y * seconds);
  setRotation(rotation() + _spin * seconds);
  _speed.y += Gravity * seconds;
  // The picture hangs by its centre, so its offset is taken off to wait until its top edge, too,
  // is below the screen.
  if (y() - offsetY() <= AppBase::ScreenHeight) return;
  removeFromParent();
  TimeMan::stopFrameListen(bind(&FlyingPrize::fly));
}
