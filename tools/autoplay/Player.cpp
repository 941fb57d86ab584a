#include "autoplay/Player.h"

#include <algorithm>

#include "game/hole/board/GameBoard.h"
#include "layouts/AutoPlayer.h"

GameCard::Ptr Player::chooseMove(GameBoard& board) {
  GameCard::List playable;
  std::copy_if(board.ClickableCards.begin(), board.ClickableCards.end(), std::back_inserter(playable),
               [&](const GameCard::Ptr& card) { return card->isPlayableOn(board.CurrentDiscard); });
  GameCard::List seen = playable;
  std::erase_if(seen, [this](const GameCard::Ptr&) { return _random.next() < _skill.overlooks; });

  const bool canDraw = board.Draw->length() > 0;
  if (seen.empty() && canDraw) return board.DrawButton;
  if (seen.empty()) seen = playable;  // without a pile one looks again
  if (seen.empty()) return nullptr;
  if (_skill.cardsAhead > 0) return AutoPlayer(board, _skill.cardsAhead).bestOf(seen);
  return seen[static_cast<std::size_t>(_random.next() * static_cast<double>(seen.size()))];
}

double Player::thinkSeconds() {
  constexpr double Shortest = 0.5;  // of the average; the longest is as far above it
  return _skill.thinkSeconds * (Shortest + _random.next() * 2 * (1 - Shortest));
}
