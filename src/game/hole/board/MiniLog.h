#pragma once

#include <string>
#include <vector>

class GameCard;

// What happened in a hole, counted for its result, the achievements and the analytics.
class MiniLog {
 public:
  static constexpr const char* HOLE_STATUS_COMPLETE = "hole_complete";
  static constexpr const char* HOLE_STATUS_EXITED = "hole_exited";
  static constexpr const char* HOLE_STATUS_ABANDONED = "hole_abandoned";

  int EntryCountFire = 0, EntryCountTarvo = 0, EntryCountFlawless = 0;
  int FireModeTime = 0, TarvoModeTime = 0;  // seconds
  int NumMistakes = 0;
  int NumCardsPlayedInTarvoMode = 0, NumCardsPlayedInFireMode = 0, NumCardsPlayedInFlawless = 0;
  int NumCardsCleared = 0;
  int NumClubsCleared = 0, NumSpadesCleared = 0, NumDiamondsCleared = 0, NumHeartsCleared = 0;
  int NumWaterHazardsCleared = 0, NumRoughHazardsCleared = 0, NumCrabgrassHazardsCleared = 0,
      NumSandHazardsCleared = 0;
  int NumCardsClearedBySkyball = 0, NumCardsClearedByWorm = 0, NumCardsClearedByExplosiveShot = 0,
      NumCardsClearedByPelican = 0, NumCardsClearedByLucky = 0;
  int NumCardsDrawn = 0, NumCardsDrawnInTableau = 0;
  // Written by the streak meter.
  int NumStreakCards = 0, NumStreaks = 0, NumSuperStreaks = 0, TotalSuperStreakPoints = 0,
      NumSuperStreakMeterFills = 0, NumSuperStreakPlusCardsEarned = 0;
  int HighestStreak = 0;
  std::string EndHoleStatus = HOLE_STATUS_COMPLETE;

  void reset() { *this = MiniLog(); }

  void removeCard(const GameCard& card);  // it has left the tableau
  void mistake() { ++NumMistakes; }
  void draw(int num);
  void clearTableau();
  void playBonusCard(const GameCard& card);

  void startFire();
  void endFire();
  void startFlawless();
  void endFlawless();
  void startTarvo();
  void endTarvo();
  void setStreak(int streak);

  // Its events in order, in short: "B1,N,I".
  std::string toString() const;

 private:
  int* kindCount(const GameCard& card);  // of its hazard or suit; none for a critter card

  std::vector<std::string> _trail;
  double _fireStartMs = 0, _tarvoStartMs = 0;
};
