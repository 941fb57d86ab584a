#pragma once

#include <string>

class GameBoard;

// The server's daily hole. There is none yet.
class Daily {
 public:
  Daily() = delete;
  static inline bool RewardAvailable = false;
  static inline double timeExpires = 0;  // wall clock, ms; 0: not known
  static void setDaily(const std::string& /*json*/) {}
  static bool isDaily(int /*holeId*/) { return false; }
  static bool canPlay() { return false; }
  static bool hasCompleted() { return false; }
  static void play() {}
  // After a daily hole; error: of the report of its result, or empty.
  static void complete(GameBoard& /*board*/, const std::string& /*error*/) {}
};
