#pragma once

#include "game/core/server/Gateway.h"
#include "platform/core/Callback.h"

class GameBoard;

// Reports the result of every hole that was begun.
class HoleReport {
 public:
  HoleReport() = delete;

  // The finished game is stored first and leaves the store when the server has it. onReply is called once,
  // with the error or none.
  static void sendEndGameMessage(GameBoard& board, const Callback<const Gateway::Error*>& onReply = nullptr);
};
