#pragma once

#include <memory>

class GameBoard;
class PremiumPowerupBase;

// The power-up of an item of the store, not started yet. None for items that have none, X-ray among them.
std::shared_ptr<PremiumPowerupBase> makePremiumPowerup(int itemId, GameBoard& board);
