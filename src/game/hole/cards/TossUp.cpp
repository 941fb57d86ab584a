/*
 * Joins a vertical move and one and a half turns in a single easer.
 */
#include "game/hole/cards/TossUp.h"

#include "game/hole/HoleTime.h"

GenericEaser::Ptr TossUp::tossUp(const std::shared_ptr<SceneNode>& object, double time, double destinationY,
                                 const Callback<>& onComplete) {
  // The current x is also the destination's, so the path is vertical.
  const double x = object->property("x").value_or(0);
  const double rotation = object->property("rotation").value_or(0);
  return HoleEaser::translateTo(object, x, destinationY, time, GenericEaser::ACCELDEACCEL, onComplete, true)
      ->addProp("rotation", rotation, rotation + TURN_DEGREES);
}
