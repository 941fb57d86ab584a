#pragma once

#include <memory>

class GameBoard;
class GameCard;

// The rules of the obstacles on tableau cards: rough, water, the sand wedge, crabgrass. Water and wedge lock
// other cards until they are gone. The bursts, the card that a rough one knocks back and the spreading of
// crabgrass are still to come.
class Hazard {
 public:
  Hazard() = delete;
  using Card = std::shared_ptr<GameCard>;

  static inline bool CRABGRASS_USE_MATCH = true;  // its counters run with plays, else with draws
  static constexpr int CRABGRASS_STARTING_TIMER = 5;

  // powerup: the card that strikes the hazard, if the player doesn't. False: the card stays on the tableau,
  // without its hazard.
  static bool playHazard(const Card& card, const Card& powerup = nullptr);
  // Clears the hazard in place.
  static void removeHazard(const Card& card, bool animate = true);

  static void convertCardToCrabgrass(const Card& card);
  static void decrementCrabgrassCounter(const Card& card);
  static void triggerCrabgrass(const Card& card);  // its counter has run out

  static void startWaterAnimation(const GameCard& /*card*/) {}

  // indexPos: the card's number on the pile, -1 for the wedge, which is not shown there.
  static void sendToDiscard(const Card& card, const std::shared_ptr<GameBoard>& board, int indexPos,
                            double discardX, double discardY, bool leftDiscard = false);

 private:
  static void unlock(const Card& lock, bool clearsSand);
};
