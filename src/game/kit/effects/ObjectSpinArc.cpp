/*
 * Carries an element along a ThrowCurve in 0.6 s while it spins and its scale and alpha go over to
 * the wanted look. The constructor takes the start from the element as it is, each frame works out
 * the new state from the time passed, and the last frame takes the listener off and calls back.
 */
#include "game/kit/effects/ObjectSpinArc.h"

#include <algorithm>

std::shared_ptr<ObjectSpinArc> ObjectSpinArc::arcTo(const Element& object, double destX, double destY,
                                                    double destScaleX, double destScaleY, double destAlpha,
                                                    const Callback<>& callback) {
  return make<ObjectSpinArc>(object, Point{destX, destY}, Look{destScaleX, destScaleY, destAlpha}, callback);
}

ObjectSpinArc::ObjectSpinArc(Element object, Point dest, const Look& destLook, Callback<> callback)
    : _object(std::move(object)),
      _curve{{_object->x(), _object->y()}, dest},
      _startLook{_object->scaleX(), _object->scaleY(), _object->alpha()},
      _destLook(destLook),
      _callback(std::move(callback)) {}

void ObjectSpinArc::setUp() {
  TimeMan::addEventListener(UpdateEvent::UPDATE, bind(&ObjectSpinArc::onFrameUpdate));
}

void ObjectSpinArc::setLifetime(TimeMan::Lifetime lifetime) {
  // The listener is exchanged for one with the new lifetime; added alone, it would move the throw
  // twice a frame.
  TimeMan::removeEventListener(UpdateEvent::UPDATE, bind(&ObjectSpinArc::onFrameUpdate));
  TimeMan::addEventListener(UpdateEvent::UPDATE, bind(&ObjectSpinArc::onFrameUpdate), lifetime);
}

void ObjectSpinArc::onFrameUpdate(UpdateEvent& event) {
  // Held at ARC_TIME, so a long last frame still lands exactly on the target. At 0.3 s the
  // fraction is 0.5, and a scale going from 1 to 0.5 is 0.75.
  _currTime = std::min(_currTime + event.UpdateIdealDelta, ThrowCurve::ARC_TIME);
  const double fraction = ThrowCurve::fraction(_currTime);
  const auto between = [fraction](double from, double to) { return from + (to - from) * fraction; };
  const Point place = _curve.at(_currTime);
  // The spin adds to the present rotation, unlike the values below, which are reckoned from the
  // start.
  _object->setRotation(_object->rotation() + event.UpdateIdealDelta * ThrowCurve::SPIN_RATE);
  _object->setX(place.x);
  _object->setY(place.y);
  _object->setScaleX(between(_startLook.scaleX, _destLook.scaleX));
  _object->setScaleY(between(_startLook.scaleY, _destLook.scaleY));
  if (_destLook.alpha >= 0 && _object->alpha() != _destLook.alpha) {
    _object->setAlpha(between(_startLook.alpha, _destLook.alpha));
  }
  if (_currTime < ThrowCurve::ARC_TIME) return;
  TimeMan::removeEventListener(UpdateEvent::UPDATE, bind(&ObjectSpinArc::onFrameUpdate));
  _callback();
}
