#pragma once

#include <memory>

#include "game/hole/cards/CardElement.h"

// The board as the flights of its cards see it: where the piles are, and what becomes of a card that lands.
// The game board derives from it.
class CardBoard {
 public:
  using Card = std::shared_ptr<CardElement>;

  virtual ~CardBoard() = default;

  // The layer of flying cards: above tableau and piles, below the front of the draw pile's frame.
  std::shared_ptr<VortElementContainer> CardEffects;

  virtual double deckScale() const = 0;  // of the cards on the piles
  virtual double deckY() const = 0;
  virtual double secondDiscardX() const = 0;

  virtual Card newCard(int value, int suit) = 0;

  // Shows the card on its discard pile. False when it may not show there: a newer one does, say.
  virtual bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard = false,
                                 bool doubleInit = false) = 0;
  virtual void startWaterAnimation(const CardElement& card) = 0;

  // A card has left the draw pile: its frame is knocked.
  virtual void cardHitPail() = 0;
  // A card has come back: a record of it becomes the top of the draw pile, which shows its new count and
  // X-ray view and can be drawn from again.
  virtual void returnToDrawPile(const CardElement& card) = 0;
};
