#pragma once

#include <memory>

#include "platform/core/Callback.h"

class GameBoard;
class VortRect;

// Double deal: the second discard pile opens with a show of three seconds, in which the hole stands still,
// and closes at once.
class SecondPile : public Object {
 public:
  SecondPile(GameBoard& board, std::shared_ptr<VortRect> darkening);  // the board owns this

  void open();
  void close();

 private:
  void raiseDiscard();
  void dealFirstCard();
  void lowerDiscards();
  void undarken();
  void goOn();

  GameBoard& _board;
  std::shared_ptr<VortRect> _darkening;
};
