#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "platform/data/Value.h"

class InAppProduct;

// What the game tells its makers about how it is played. Events go to the device library, each with the
// player's counters.
//
//   EventUtils::customEvent("promo_code", 1, 1, {"marketing", "promo", ""}, figures);
class EventUtils {
 public:
  EventUtils() = delete;

  // Value and level are numbers or texts; the details are words of category. A figure replaces the counter of
  // the same name.
  static void customEvent(const std::string& name, const Value& value, const Value& level,
                          const std::array<std::string, 3>& details = {}, const ValueMap& figures = {});
  static ValueMap buildStandard();                      // the player's counters
  static inline std::function<ValueMap()> holeFigures;  // of the hole in play; set by the application

  // Each is also a placement of the campaign's messages.
  static void logLevelStart(const std::string& hole);
  static void logLevelFinished(const std::string& hole);

  // interstitial: the placement that led to the purchase, if any.
  static void logPurchaseAttempt(const InAppProduct& product, const std::string& interstitial = "");
  static void logPurchaseComplete(const InAppProduct& product, const std::string& interstitial = "");

  static std::string powerupNameToEventName(const std::string& name);
  static std::string formatPrize(const std::vector<messages::Prize>& prizes);  // "Life,x_ray_vision"
  // The power-ups that events count, by the names of their figures.
  static constexpr std::pair<int, const char*> CountedPowerups[] = {
      {1002, "mulligan"}, {1003, "x_ray_vision"}, {1004, "de_fuser"},
      {1005, "shuffle"},  {1006, "anti_hazard"},  {1007, "flipside"},
      {1008, "mega"},     {1009, "joker"},        {1010, "bullseye"}};

  // For developers' tools: the latest hundred events, one line each and without the player's counters.
  static const std::vector<std::string>& log();
};
