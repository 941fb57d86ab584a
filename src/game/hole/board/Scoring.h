#pragma once

class PlayBoard;
class GameCard;

// What a played card is worth, in the modes that are on when it is asked.
class Scoring {
 public:
  Scoring() = delete;

  static int getShotPoints(const GameCard& card);
  static int getClearStackPoints(const GameCard& card);  // for a card that lay on no other
  static int getClearTableauPoints();                    // when no card is left
  // For a card left in the draw pile, after so many others were counted.
  static int getLeftoverCardPoints(const PlayBoard& board, int counted);
  static int bounded(double points);  // whatever the settings say, no score is negative or overflows

  // Of the modes: Fire, Flawless, both.
  static int modeMultiplier(const PlayBoard& board);

  // A counter that no formula uses.
  static int multiplier();
  static void setMultiplier(int value);
};
