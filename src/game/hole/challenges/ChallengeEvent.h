#pragma once

#include "platform/core/Event.h"

// A challenge tells the board that its objective has been decided.
class ChallengeEvent : public Event {
 public:
  static constexpr const char* CHALLENGE_COMPLETE = "CHALLENGE_COMPLETE";

  explicit ChallengeEvent(bool success = false) : Event(CHALLENGE_COMPLETE), Success(success) {}

  bool Success;
};
