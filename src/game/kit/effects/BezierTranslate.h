#pragma once

#include <memory>
#include <vector>

#include "framework/TimeMan.h"
#include "framework/easing/IEaser.h"
#include "platform/core/Geometry.h"
#include "platform/core/SceneNode.h"

// Moves an object along a curve from the first to the last of three or four points. It is on the first point
// at once.
//
//   make<BezierTranslate>(icon, start, bend, dest, 0.3, GenericEaser::ACCEL, bind(&Dispenser::arrived));
class BezierTranslate : public Object {
 public:
  using Target = std::shared_ptr<SceneNode>;

  // No easer: evenly.
  BezierTranslate(Target object, Point a, Point b, Point c, double duration = 1, Easer easer = nullptr,
                  Callback<> onDone = nullptr)
      : BezierTranslate(std::move(object), std::vector{a, b, c}, duration, std::move(easer),
                        std::move(onDone)) {}
  BezierTranslate(Target object, Point a, Point b, Point c, Point d, double duration = 1,
                  Easer easer = nullptr, Callback<> onDone = nullptr)
      : BezierTranslate(std::move(object), std::vector{a, b, c, d}, duration, std::move(easer),
                        std::move(onDone)) {}
  void setUp() override;

  // Of the program at first. One of a hole ends with it, where it is and untold.
  void setLifetime(TimeMan::Lifetime lifetime);

  // Another object may take over on the way.
  Target DispObj;

  // Halts the object where it is, without onDone.
  void stop();
  void resume();

 private:
  BezierTranslate(Target object, std::vector<Point> points, double duration, Easer easer, Callback<> onDone);
  void onFrameUpdate(UpdateEvent& event);
  void moveTo(Point place) const;

  std::vector<Point> _points;
  double _duration;
  Easer _easer;
  Callback<> _onDone;
  TimeMan::Lifetime _lifetime = TimeMan::Lifetime::Program;
  double _curTime = 0;
};
