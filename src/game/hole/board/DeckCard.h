#pragma once

#include <memory>

class GameCard;

// A card of the draw pile. It becomes a card of the board when it is drawn.
struct DeckCard {
  DeckCard(int value, int suit, bool shown = false, int insertedPowerup = -1)
      : Suit(suit), Value(value), Shown(shown), InsertedPowerup(insertedPowerup) {}

  bool Scripted = false;  // placed by the layout: the magic deal leaves it alone
  int Suit;
  int Value;
  bool Shown;           // the player has seen it: the magic deal leaves it alone
  int InsertedPowerup;  // id of the item that is drawn instead of the card; -1: none

  std::shared_ptr<GameCard> toCard() const;
};
