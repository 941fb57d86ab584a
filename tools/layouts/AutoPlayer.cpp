#include "AutoPlayer.h"

#include <algorithm>

#include "game/hole/board/GameBoard.h"

GameCard::Ptr AutoPlayer::chooseMove() {
  const auto best = bestOf(_board.ClickableCards);
  return !best && _board.Draw->length() > 0 ? _board.DrawButton : best;
}

GameCard::Ptr AutoPlayer::bestOf(const GameCard::List& cards) {
  _cards = _board.tableauCards();
  GameCard::Ptr best;
  int bestWorth = 0;
  for (const auto& card : cards) {
    if (!card->isPlayableOn(_board.CurrentDiscard)) continue;
    // What plays on anything can wait until nothing else does.
    const bool playsAlways =
        card->Suit == GameCard::SUIT_BONUS || card->HazardType == GameCard::HAZARD_SANDWEDGE;
    const int worth = playsAlways ? 1 : 1 + worthOf(card, _cardsAhead);
    if (worth > bestWorth) {
      bestWorth = worth;
      best = card;
    }
  }
  return best;
}

int AutoPlayer::worthOf(const GameCard::Ptr& card, int cardsAhead) {
  constexpr int Played = 10, Freed = 4, Uncovered = 1;
  int worth = Played;
  for (const auto& below : card->Covering) worth += --below->CoverCount == 0 ? Freed : Uncovered;
  card->IsPlayed = true;
  int onward = 0;
  if (cardsAhead > 0) {
    for (const auto& next : _cards) {
      const bool isOpen = !next->IsPlayed && next->CoverCount == 0 && !next->Facedown;
      if (isOpen && next->isOneAway(card.get())) onward = std::max(onward, worthOf(next, cardsAhead - 1));
    }
  }
  card->IsPlayed = false;
  for (const auto& below : card->Covering) ++below->CoverCount;
  return worth + onward;
}
