/*
 * Sets fields of a GameBoard directly, so that a test can report an ending without playing up to
 * it.
 */
#pragma once

#include <memory>
#include <utility>

#include "game/hole/board/GameBoard.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"

// Puts a board into a state that play would take long to reach.
struct BoardAccess {
  static void openHole(GameBoard& board, const std::shared_ptr<HoleDescriptor>& hole) {
    board._hole = hole;
    board._store = make<StoreInHoleBottom_v2>(board.shared());
  }
  static void setRound(GameBoard& board, int round) { board._currentRound = round; }
  // Hands back the challenge that was there, so that the caller can restore it, as
  // OnlineTest::finish does after its report.
  static std::shared_ptr<HoleChallenge> exchangeChallenge(GameBoard& board,
                                                          std::shared_ptr<HoleChallenge> challenge) {
    return std::exchange(board._holechallenge, std::move(challenge));
  }
};
