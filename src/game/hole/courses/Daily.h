#pragma once

#include <memory>
#include <optional>
#include <string>

#include "messages/Messages.h"

class PlayBoard;
class HoleDescriptor;

// The daily challenge: a hole that the server names anew each day. It costs no life, and its first win of the
// day earns the next prize of the player's ladder (PlayerItems::DailyReward). The server grants that prize;
// the game only presents it. Nothing of this is stored on the device.
class Daily {
 public:
  Daily() = delete;

  static constexpr int DailyCourseID = 2000001;

  // One entry of the hole settings. After one that is of no use there is no daily hole.
  static void setDaily(const std::string& json);
  static inline double timeExpires = 0;                // wall clock, ms; 0: not known
  static std::shared_ptr<HoleDescriptor> dailyHole();  // today's, or none
  static bool isDaily(int holeId);                     // also yesterday's, which may still be in play

  static bool canPlay();
  // Opens the daily screen, after fetching what is lacking for it: today's hole, a session, the ladder.
  static void play();
  static bool isAwaited();  // from then on, until it opens or the player does something else
  // After a daily hole; error: of the report of its result, or empty.
  static void complete(PlayBoard& board, const std::string& error);

  static void setRewardAvailable(bool isAvailable);  // as the server says
  static bool hasCompleted();                        // today's prize is earned
  static int dailyTally();                           // days won in a row, today included once it is won

  // Today's prize waits from `play` until it is taken to be presented. The lives that it brings are held back
  // from the win to the claim.
  static bool showRewardOnComplete();
  static std::optional<messages::Prize> takeReward();
  static void claimReward(const messages::Prize& prize);
};
