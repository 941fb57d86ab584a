#pragma once

#include <memory>

#include "framework/TimeMan.h"
#include "game/kit/effects/ThrowCurve.h"
#include "renderer/elements/VortElement.h"

// Throws any element, spinning, to a point of its parent. It stays there, turned as it came; the callback
// says what becomes of it. A throw can't be stopped.
class ObjectSpinArc : public Object {
 public:
  using Element = std::shared_ptr<VortElement>;

  // destAlpha below 0: the alpha stays.
  static std::shared_ptr<ObjectSpinArc> arcTo(const Element& object, double destX, double destY,
                                              double destScaleX, double destScaleY, double destAlpha = -1,
                                              const Callback<>& callback = nullptr);

  struct Look {
    double scaleX, scaleY, alpha;
  };
  ObjectSpinArc(Element object, Point dest, const Look& destLook, Callback<> callback);
  void setUp() override;

  // Of the program at first. One of a hole ends with it, where it is and untold.
  void setLifetime(TimeMan::Lifetime lifetime);

 private:
  void onFrameUpdate(UpdateEvent& event);

  Element _object;
  ThrowCurve _curve;
  Look _startLook, _destLook;
  double _currTime = 0;
  Callback<> _callback;
};
