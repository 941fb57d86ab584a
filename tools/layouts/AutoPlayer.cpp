/*
 * Searches depth first for the best next card: chooseMove narrows the clickable cards with
 * playableCards and lets bestOf rank them by worthOf. The search plays its trial moves on the
 * board's own card objects, changing their played marks and cover counts and putting them back on
 * the way out. With no card to play, the move is the draw button while the draw pile has cards,
 * otherwise null.
 */
#include "AutoPlayer.h"

#include <algorithm>

#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/powerups/Powerups.h"

AutoPlayer::AutoPlayer(const GameBoard& board, int cardsAhead)
    : _board(board), _cardsAhead(cardsAhead), _cards(board.tableauCards()) {}

GameCard::Ptr AutoPlayer::chooseMove() const {
  if (isWatching()) return nullptr;
  const auto best = bestOf(playableCards());
  return !best && _board.Draw->length() > 0 ? _board.DrawButton : best;
}

bool AutoPlayer::isWatching() const {
  const bool hasCardInMotion =
      std::ranges::any_of(_board.ClickableCards, [](const auto& card) { return !card->Clickable; });
  return _board.PowerupPauser->getPowerupCount() > 0 || _board.CardsOnBoard == 0 ||
         !_board.drawing.isOpen() || hasCardInMotion;
}

GameCard::List AutoPlayer::playableCards() const {
  GameCard::List cards = _board.ClickableCards;
  std::erase_if(cards, [&](const auto& card) {
    return !card->isPlayableOn(_board.CurrentDiscard) &&
           !(_board.DoubleDeal && card->isPlayableOn(_board.CurrentDiscard2));
  });
  return cards;
}

GameCard::Ptr AutoPlayer::bestOf(const GameCard::List& playable) const {
  GameCard::Ptr best;
  int bestWorth = -1;
  for (const auto& card : playable) {
    if (card->HazardType == HazardKind::SANDWEDGE) return card;  // costs nothing, and opens cards
    // A critter card plays on anything: it can wait, and then saves a draw.
    const int worth = card->isCritter() ? 0 : worthOf(card, _cardsAhead);
    // Of equals the first in the list wins. Starting from -1 lets a critter's 0 still beat no card
    // at all.
    if (worth > bestWorth) {
      bestWorth = worth;
      best = card;
    }
  }
  return best;
}

int AutoPlayer::worthOf(const GameCard::Ptr& card, int cardsAhead) const {
  constexpr int Played = 10, Freed = 4, Uncovered = 1, Mown = 2, Drained = 6, WeededPerTick = 4;
  if (card->HazardType == HazardKind::ROUGH) return Mown;  // it stays, and the discard goes
  int worth = Played;
  if (card->HazardType == HazardKind::WATER) worth += Drained;
  // A full timer adds 4, and each tick gone adds 4 more, so the urgency grows as it runs down.
  if (card->HazardType == HazardKind::CRABGRASS)
    worth += WeededPerTick * (Hazard::CRABGRASS_STARTING_TIMER + 1 - card->HazardTimer);
  // The lowered counts let the search below see newly opened cards; the loop at the end must undo
  // exactly these.
  for (const auto& below : card->Covering) worth += --below->CoverCount == 0 ? Freed : Uncovered;
  card->IsPlayed = true;
  int onward = 0;
  if (cardsAhead > 0) {
    for (const auto& next : _cards) {
      const bool isOpen = !next->IsPlayed && next->CoverCount == 0 && !next->Facedown;
      // Only the best way on counts, not the sum of all ways.
      if (isOpen && next->isOneAway(card.get())) onward = std::max(onward, worthOf(next, cardsAhead - 1));
    }
  }
  card->IsPlayed = false;
  for (const auto& below : card->Covering) ++below->CoverCount;
  return worth + onward;
}
