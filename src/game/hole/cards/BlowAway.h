#pragma once

#include <memory>

#include "framework/UpdateEvent.h"
#include "platform/core/Geometry.h"
#include "platform/core/SceneNode.h"

// Sweeps an object off the screen sideways, tumbling, and takes it away after the time.
class BlowAway : public Object {
 public:
  static std::shared_ptr<BlowAway> blowAway(const std::shared_ptr<SceneNode>& object, double time,
                                            bool travelRight = false);

  BlowAway(std::shared_ptr<SceneNode> object, double time, bool travelRight);
  void setUp() override;

 private:
  void onFrameUpdate(UpdateEvent& event);
  void add(const char* property, double change) const;

  std::shared_ptr<SceneNode> _object;
  double _time;
  double _currTime = 0;
  Point _velocity;       // units / s
  double _tumblePeriod;  // seconds from edge-on to full width
  double _spin;          // degrees / s
};
