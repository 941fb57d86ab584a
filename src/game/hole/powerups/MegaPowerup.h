#pragma once

#include <memory>
#include <optional>

#include "platform/core/Callback.h"

class MegaPowerupBase;

// The one mega power-up of the hole in play: a large effect that runs by itself and clears many cards.
// Without one, the operations do nothing.
class MegaPowerup {
 public:
  MegaPowerup() = delete;

  enum class Type { None, CardsGoneWild, DarezoRampage, LuckyShot };

  static void setType(Type type);  // makes a new one, and drops the old one as it is
  static const std::shared_ptr<MegaPowerupBase>& getPowerUp();

  static void start(double powerLevel, const Callback<>& onComplete = nullptr, bool startInPreview = false);
  static void preview(Type type, double powerLevel);  // in place of one that is there
  // Lets it loose, or sends it away. A callback replaces the one given at the start.
  static void endPreview(bool startMega, const Callback<>& onMegaComplete = nullptr);
  static void activate();
  static void setPaused(bool paused);  // for its sounds; all else stands still with the clock
  static void stop();                  // lets it leave
  static void cleanup();               // gone at once, and nobody is told

  // From its start, in a preview too, until it has left.
  static void setCurrentlyActive(bool active);
  static bool isCurrentlyActive();

  // What was bought for the hole.
  static void setCurrentPurchase(std::optional<Type> type);
  static std::optional<Type> getCurrentPurchase();
};
