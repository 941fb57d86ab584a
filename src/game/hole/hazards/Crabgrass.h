#pragma once

#include <memory>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"

class PlayBoard;
class GameCard;

// The crabgrass cards of a tableau whose counters run. A card whose counter reaches 0 takes no taps for a
// moment, turns rough, and then sows rough and new crabgrass on the cards around it.
class Crabgrass : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;

  explicit Crabgrass(PlayBoard& board) : _board(board) {}  // owns this

  void add(const Card& card) { _counting.push_back(card); }
  void remove(const Card& card) { std::erase(_counting, card); }
  void clear() { _counting.clear(); }
  const std::vector<Card>& cards() const { return _counting; }

  void tick();  // after a move

 private:
  void decrementCrabgrassCounter(const Card& card);
  void triggerCrabgrass(const Card& card);
  void explodeCrabgrassCard(const Card& card, Point centre);
  static bool infect(const Card& card);  // false: spared

  PlayBoard& _board;
  std::vector<Card> _counting;
};
