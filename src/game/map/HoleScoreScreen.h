#pragma once

#include "game/app/Gateway.h"
#include "platform/core/Callback.h"

class GameBoard;

// Reports the result of every hole that was begun. The panel after a hole is still to come.
class HoleScoreScreen {
 public:
  HoleScoreScreen() = delete;

  // The finished game is stored first and leaves the store when the server has it. onReply is called once,
  // with the error or none.
  static void sendEndGameMessage(GameBoard& board, const Callback<const Gateway::Error*>& onReply = nullptr);
};
