/*
 * Moves an object by hand on each frame: a speed, drift and spin chosen at the start are added to
 * whatever place and rotation it has at the time. When the time is up it stops listening and takes
 * the object from its parent.
 */
#include "game/hole/cards/BlowAway.h"

#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"

std::shared_ptr<BlowAway> BlowAway::blowAway(const std::shared_ptr<SceneNode>& object, double time,
                                             bool travelRight) {
  return make<BlowAway>(object, time, travelRight);
}

BlowAway::BlowAway(std::shared_ptr<SceneNode> object, double time, bool travelRight)
    : _object(std::move(object)), _time(time) {
  constexpr double Drift = 0.3;  // up or down, of the speed
  // One screen width within the given time.
  const double speed = AppBase::ScreenWidth / time;
  _velocity = {travelRight ? speed : -speed, speed * Util::randRange(-Drift, Drift)};
  _tumblePeriod = Util::randRange(0.2, 0.4);
  _spin = Util::randRange(-180, 180);
}

void BlowAway::setUp() {
  HoleTime::frameListen(bind(&BlowAway::onFrameUpdate));
}

void BlowAway::onFrameUpdate(UpdateEvent& event) {
  const double seconds = event.UpdateIdealDelta;
  _currTime += seconds;
  if (_currTime >= _time) {
    HoleTime::stopFrameListen(bind(&BlowAway::onFrameUpdate));
    return _object->removeFromParent();
  }
  // The width starts at 0, is full after one tumble period and 0 again after two: with a period of
  // 0.3, full at 0.3 s and edge-on at 0.6 s. Any earlier scaleX is overwritten.
  _object->setProperty("scaleX", (1 - std::cos(M_PI * _currTime / _tumblePeriod)) / 2);
  add("rotation", _spin * seconds);
  add("x", _velocity.x * seconds);
  add("y", _velocity.y * seconds);
}

void BlowAway::add(const char* property, double change) const {
  _object->setProperty(property, _object->property(property).value_or(0) + change);
}
