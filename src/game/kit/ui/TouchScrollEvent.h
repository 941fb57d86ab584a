/*
 * One event class serves all requests to a scroller: the type string says what is asked and the
 * fields carry the arguments. A sender fills in only the fields its type needs, and the rest keep
 * their defaults.
 */
#pragma once

#include <string>

#include "platform/core/Event.h"

// A message to the scroller of the object that it is sent to.
class TouchScrollEvent : public Event {
 public:
  static constexpr const char* Clear = "TS_ClearEvent";
  static constexpr const char* Resize = "TS_ResizeEvent";
  static constexpr const char* Jump = "TS_PositionEvent";
  static constexpr const char* AutoScrollTo = "TS_AutoScrollToEvent";
  static constexpr const char* Pause = "TS_PauseEvent";
  static constexpr const char* Resume = "TS_ResumeEvent";
  static constexpr const char* Bounds = "TS_BoundCheckEvent";

  explicit TouchScrollEvent(std::string type) : Event(std::move(type)) {}

  int ContentHeight = 0;
  // Set for Jump as well as for AutoScrollTo.
  double Position = 0;
  double ScrollTime = 1;  // seconds
  Callback<> OnComplete;
  bool BoundCheck = true;
};
