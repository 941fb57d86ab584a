/*
 * Moves the object on each frame by the share of the duration that has passed, eased and put into
 * a Bezier curve. setUp places it and starts listening; stop and resume only end and renew the
 * listening, so _curTime survives a halt.
 */
#include "game/kit/effects/BezierTranslate.h"

#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"

BezierTranslate::BezierTranslate(Target object, std::vector<Point> points, double duration, Easer easer,
                                 Callback<> onDone)
    : DispObj(std::move(object)),
      _points(std::move(points)),
      _duration(duration),
      _easer(easer ? easer : GenericEaser::LINEAR),
      _onDone(std::move(onDone)) {}

void BezierTranslate::setUp() {
  moveTo(_points.front());
  resume();
}

// The lifetime is given when listening begins, so a change has to register anew. This also sets a
// halted move going again.
void BezierTranslate::setLifetime(TimeMan::Lifetime lifetime) {
  stop();
  _lifetime = lifetime;
  resume();
}

void BezierTranslate::stop() {
  TimeMan::stopFrameListen(bind(&BezierTranslate::onFrameUpdate));
}

void BezierTranslate::resume() {
  // A move that has run its time isn't started again.
  if (_curTime < _duration) TimeMan::frameListen(bind(&BezierTranslate::onFrameUpdate), false, _lifetime);
}

void BezierTranslate::onFrameUpdate(UpdateEvent& event) {
  _curTime += event.UpdateIdealDelta;
  if (_curTime >= _duration) {
    // Lands exactly on the last point, whatever the easer would give.
    moveTo(_points.back());
    stop();
    return _onDone();
  }
  const double t = _easer->ease(_curTime / _duration);
  moveTo(_points.size() == 4 ? Util::bezier4(_points[0], _points[1], _points[2], _points[3], t)
                             : Util::bezier3(_points[0], _points[1], _points[2], t));
}

void BezierTranslate::moveTo(Point place) const {
  DispObj->setProperty("x", place.x);
  DispObj->setProperty("y", place.y);
}
