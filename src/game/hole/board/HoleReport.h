#pragma once

#include "game/core/server/Gateway.h"
#include "platform/core/Callback.h"

class GameBoard;

// Reports every hole that was begun: its start, which costs the lives, and its result.
class HoleReport {
 public:
  HoleReport() = delete;

  // At the first tap that counts: opens the record of the game, tells the server and takes the lives.
  static void sendGameStart(int holeId);

  // The finished game is stored first and leaves the store when the server has it. onReply is called once,
  // with the error or none.
  static void sendEndGameMessage(GameBoard& board, const Callback<const Gateway::Error*>& onReply = nullptr);
};
