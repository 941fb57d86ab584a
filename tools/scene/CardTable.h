#pragma once

#include <memory>
#include <vector>

#include "game/hole/cards/CardBoard.h"

// Some cards and their piles, in place of a board. It shows their motions one after the other, deals anew and
// begins again.
class CardTable : public Object, public CardBoard {
 public:
  explicit CardTable(std::shared_ptr<VortElementContainer> ground) : _ground(std::move(ground)) {}
  void setUp() override;

  double deckScale() const override { return 1; }
  double deckY() const override { return 695; }
  double secondDiscardX() const override { return 583; }
  Card newCard(int value, int suit) override;
  bool setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard, bool doubleInit) override;
  void startWaterAnimation(const CardElement&) override {}
  void cardHitPail() override {}
  void returnToDrawPile(const CardElement&) override {}

 private:
  void deal();
  void draw();
  void throwCard();
  void turnOver();
  void convert();
  void sweep();

  std::shared_ptr<VortElementContainer> _ground, _tableau, _pile;
  std::vector<Card> _cards;  // of the tableau, from left to right
};
