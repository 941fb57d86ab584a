#pragma once

#include "game/hole/HoleTime.h"
#include "game/hole/cards/CardBoard.h"

// How a card's flight to a discard pile ends: a card that shows there settles on its spot, any other drops
// out of sight and is gone.
inline GenericEaser::Ptr settleOrFall(const CardBoard::Card& card, const CardBoard& board, bool isShown,
                                      const Callback<>& onDone = nullptr) {
  constexpr double LandingTime = 0.1, SettleDistance = 8, FallDistance = 200;
  if (isShown) {
    return HoleEaser::ease(card, LandingTime, GenericEaser::LINEAR, onDone)
        ->addProp("y", card->y() + SettleDistance, card->y());
  }
  board.CardEffects->addChild(card);
  return HoleEaser::translateTo(card, card->x(), card->y() + FallDistance, LandingTime, GenericEaser::LINEAR,
                                onDone, true);
}
