#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/data/Value.h"

class GameBoard;
class InAppProduct;

// What the game tells about how it is played. No analytics service is connected yet: events are kept in a
// readable log.
class EventUtils {
 public:
  EventUtils() = delete;

  static void customEvent(const std::string& name, int value = 0, int level = 0,
                          const std::array<std::string, 3>& details = {}, const ValueMap& figures = {});
  static void logLevelStart(const std::string& hole);
  static void logLevelFinished(const std::string& hole);
  static void logCardTrackingEvent(const GameBoard& board, const std::string& name);
  // interstitial: the placement that led to the purchase, if any.
  static void logPurchaseAttempt(const InAppProduct& product, const std::string& interstitial = "");
  static void logPurchaseComplete(const InAppProduct& product, const std::string& interstitial = "");
  static void logPurchaseFailed(const InAppProduct& product);

  // The figures of the hole in play that events carry.
  static ValueMap buildGamePlayRollUp(const GameBoard& board);
  static ValueMap buildStreakEvent(const GameBoard& board);
  static std::string powerupNameToEventName(const std::string& name);

  static const std::vector<std::string>& log();  // one line an event, the latest thousand
};
