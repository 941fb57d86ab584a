#pragma once

#include <string>

#include "messages/MessagesFwd.h"
#include "platform/data/Value.h"

class GameBoard;
class HoleDescriptor;

// What the hole in play tells its makers: an event at each of its moments, with figures of the hole. The
// campaign service hears of some of them, too.
//
//   events.tableauCleared();
class HoleEvents {
 public:
  explicit HoleEvents(const GameBoard& board) : _board(board) {}  // owns this

  void holeOpened() const;
  void holeStarted() const;
  void tableauBegun() const;
  void cardsDrawn() const;  // at the play that ends a row of draws
  void powerupDrawn(int itemId) const;
  void itemUsed(const messages::PremiumItem& item) const;
  static void itemLost(const messages::PremiumItem& item, int units);  // also between holes
  void tableauCleared() const;
  void streaksEnded() const;  // with the hole, however it ends
  void holeCompleted() const;
  void holeUnlocked(int holeId) const;
  void courseUnlocked(const HoleDescriptor& firstHole) const;
  void holeExited() const;
  ValueMap holeGivenUp() const;                       // the figures of that moment,
  void holeAbandoned(const ValueMap& figures) const;  // for when all has ended

  ValueMap buildGamePlayRollUp() const;  // all that was counted
  static ValueMap currentRollUp();       // of the hole on the board; empty without one
  ValueMap buildStreakEvent() const;
  ValueMap cardFigures(
      const std::string& drawsName) const;  // draws since the last play, open and playable cards
  void logCardTrackingEvent(const std::string& name) const;

 private:
  ValueMap holeFigures() const;
  // Draws of one kind, and the figure that stands for the other.
  void reportDraws(const std::string& drawsName, const std::string& otherName, const std::string& item) const;
  void reportQuest(const std::string& name, const std::string& step, const ValueMap& figures) const;
  void reportTutorialHole(int holeId, const std::string& moment, const std::string& step,
                          const ValueMap& figures) const;

  const GameBoard& _board;
};
