#pragma once

// Results that count for a while only. The holes of a tournament begin anew with the next one on their
// course.
class PassingResults {
 public:
  PassingResults() = delete;

  // From that moment on (wall clock, ms) the hole counts anew. A result from before is dropped.
  static void beginAnew(int holeId, double startMs);
  static bool isPast(int holeId, double playedAtMs);
};
