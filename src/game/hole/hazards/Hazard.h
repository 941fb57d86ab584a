#pragma once

#include <memory>

class PlayBoard;
class GameCard;
enum class HazardKind;

// The rules of the obstacles on tableau cards, and their bursts. Rough knocks the last discard off the pile
// and leaves a plain card. Water and the sand wedge lock other cards until they are gone. Crabgrass counts
// down and spreads (Crabgrass.h).
class Hazard {
 public:
  Hazard() = delete;
  using Card = std::shared_ptr<GameCard>;

  static inline bool CRABGRASS_USE_MATCH = true;  // its counters run with plays, else with draws
  static constexpr int CRABGRASS_STARTING_TIMER = 5;
  static constexpr int CRABGRASS_RADIUS = 200;  // of its spreading, from centre to centre
  static constexpr int CRABGRASS_MAX_INFECT_CARDS = 5;
  // One draw decides both: whether a card in reach is struck, and whether it becomes crabgrass, not rough.
  static constexpr double CRABGRASS_INFECT_ROUGH_CHANCE = 0.7;
  static constexpr double CRABGRASS_INFECT_CLONE_CHANCE = 0.2;

  // powerup: the card that strikes the hazard, if the player doesn't; rough then costs no discard. False: the
  // card stays on the tableau, without its hazard.
  static bool playHazard(const Card& card, const Card& powerup = nullptr);
  // Clears the hazard in place, for a power-up.
  static void removeHazard(const Card& card, bool animate = true);

  static void convertCardToCrabgrass(const Card& card);
  static const char* soundOf(HazardKind kind);  // of its clearing

  // indexPos: the card's number on the pile, -1 for the wedge, which is not shown there.
  static void sendToDiscard(const Card& card, const std::shared_ptr<PlayBoard>& board, int indexPos,
                            double discardX, double discardY, bool leftDiscard = false);

 private:
  static void playLock(const Card& lock, bool clearsSand);
  static void unlock(const Card& lock, bool clearsSand, bool animate);
};
