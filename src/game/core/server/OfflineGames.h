#pragma once

#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"

// The finished games that the server has not confirmed. They wait in the player's store, oldest first, and
// leave it only when the server has taken or refused them.
class OfflineGames {
 public:
  using Game = messages::SyncOfflinePlay::GameSession;
  static constexpr int BatchSize = 50;

  OfflineGames() = delete;

  // deed: what the game has changed. False: the store is full.
  static bool store(const Game& game, const std::shared_ptr<PlayerItems::Deed>& deed = nullptr);
  static void recallUnconfirmed();  // of an earlier run: the player's store has just been opened
  static void remove(const Game& game);
  // While a game's own GameEnd is on its way, no upload takes it along.
  static void setInFlight(const Game& game, bool isInFlight);

  // Uploads the list, batch after batch, as long as there is a session. done: whether the server has all of
  // it, or the rest has to wait.
  static void syncOfflinePlay(const Callback<bool>& done = nullptr);
  // After the server's results have replaced the player's: what still waits here counts, too.
  static void restoreWaitingResults();
};
