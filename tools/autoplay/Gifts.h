#pragma once

#include <memory>

class GameBoard;
class GameCard;

// The power-ups that a hole gives away: the card in the store's pocket, and the super streak's. A player who
// buys nothing spends them when no card plays.
namespace gifts {

bool isInPocket(const GameBoard& board);  // and unused
// For the power-up that waits: of the cards that it takes, the one that keeps the most others covered; or
// none.
std::shared_ptr<GameCard> findTarget(const GameBoard& board);
// Uses one, without a tap. False: there is none.
bool spendOne(GameBoard& board);
// One is at work.
bool areBusy(const GameBoard& board);
void forget();  // those of earlier holes

}  // namespace gifts
