#pragma once

class GameBoard;

// The power-ups that a hole gives away: the card in the store's pocket, and the super streak's. A player who
// buys nothing spends them when no card plays.
namespace gifts {

// Uses one, on the card that keeps the most others covered if it wants a card. False: there is none.
bool spendOne(GameBoard& board);
// One is at work.
bool areBusy(const GameBoard& board);
void forget();  // those of earlier holes

}  // namespace gifts
