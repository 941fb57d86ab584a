#pragma once

#include <memory>

class GameCard;
class VortEmitter;

// The splashes, sand and grass that fly when a hazard goes. Each plays where the card is, over the board in
// play, and takes itself away.
class HazardBursts {
 public:
  HazardBursts() = delete;
  using Card = std::shared_ptr<GameCard>;

  static void startSandAnimation(const GameCard& card);
  static void startWaterAnimation(const GameCard& card);
  // These two take the grass off the card's picture.
  static std::shared_ptr<VortEmitter> startRoughAnimation(const Card& card);  // none without its art
  static void startCrabgrassAnimation(const Card& card);
  // Crabgrass whose counter has run out.
  static void startCrabgrassTrigger(const GameCard& card);
};
