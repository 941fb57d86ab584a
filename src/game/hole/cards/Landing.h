#pragma once

#include "game/hole/HoleTime.h"
#include "game/hole/cards/CardBoard.h"

// How a card's flight to a discard pile ends: a card that shows there settles on its spot, any other drops
// out of sight. Then a copy falls: the card itself may be uncovered on its pile meanwhile.
inline GenericEaser::Ptr settleOrFall(const CardBoard::Card& card, CardBoard& board, bool isShown,
                                      const Callback<>& onDone = nullptr) {
  constexpr double LandingTime = 0.1, SettleDistance = 8, FallDistance = 200;
  if (isShown) {
    return HoleEaser::ease(card, LandingTime, GenericEaser::LINEAR, onDone)
        ->addProp("y", card->y() + SettleDistance, card->y());
  }
  const auto copy = board.newCard(card->Value, card->Suit);
  copy->setX(card->x());
  copy->setY(card->y());
  copy->setScaleX(card->scaleX());
  copy->setScaleY(card->scaleY());
  card->removeFromParent();
  board.CardEffects->addChild(copy);
  return HoleEaser::translateTo(copy, card->x(), card->y() + FallDistance, LandingTime, GenericEaser::LINEAR,
                                onDone, true);
}
