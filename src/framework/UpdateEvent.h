#pragma once

#include "platform/core/Event.h"

// What every frame listener gets: how much time this frame stands for, in seconds.
class UpdateEvent : public Event {
 public:
  static constexpr const char* UPDATE = "UpdateZEBEvent";
  static constexpr const char* REAL_UPDATE = "RealUpdateZEBEvent";

  UpdateEvent(std::string type, double idealDelta, double actualDelta)
      : Event(std::move(type)), UpdateIdealDelta(idealDelta), UpdateActualDelta(actualDelta) {}

  double UpdateIdealDelta;   // one ideal frame
  double UpdateActualDelta;  // the measured frame
};
