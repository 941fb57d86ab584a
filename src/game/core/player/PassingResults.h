#pragma once

// Results that count for a while only. The holes of a tournament begin anew with the next one on their
// course, and as soon as the player hands in their total.
class PassingResults {
 public:
  PassingResults() = delete;

  // From that moment on (wall clock, ms) the hole counts anew. A result from before is dropped.
  static void beginAnew(int holeId, double startMs);
  static bool hasBegunAnew(int holeId, double startMs);
  static bool isPast(int holeId, double playedAtMs);

  // From now on the hole counts anew, whatever the server still says of it, until it has answered this: then
  // it has taken the result, or that is back.
  static void handIn(int holeId);
  static bool isOnItsWay(int holeId);
  static void endHandIn(int holeId, bool isTaken);
};
