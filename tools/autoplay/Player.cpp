/*
 * Picks a move in stages: the cards that can be played, less those that would break a run, less
 * those overlooked by chance, and then the planner's best or a random one. The challenge's pursuit
 * changes the odds and the foresight, and its haste is kept for the thinkSeconds() that follows.
 */
#include "autoplay/Player.h"

#include <algorithm>

#include "autoplay/Pursuit.h"
#include "game/hole/board/GameBoard.h"
#include "layouts/AutoPlayer.h"

GameCard::Ptr Player::chooseMove(GameBoard& board) {
  const Pursuit pursuit = _pursuesChallenge ? Pursuit::of(board) : Pursuit();
  // Somebody who doesn't plan stays at 0, whatever the challenge adds, and so picks at random
  // below.
  const AutoPlayer planner(board, _skill.cardsAhead > 0 ? _skill.cardsAhead + pursuit.cardsFurther : 0);
  _haste = pursuit.thinking;
  const GameCard::List playable = planner.playableCards();
  GameCard::List seen = _pursuesChallenge ? Pursuit::keepRunGoing(board, playable) : playable;
  std::erase_if(
      seen, [&](const GameCard::Ptr&) { return _random.next() < _skill.overlooks * pursuit.overlooking; });

  const bool canDraw = board.Draw->length() > 0;
  if (seen.empty() && canDraw) return board.DrawButton;
  if (seen.empty()) seen = playable;  // without a pile one looks again
  if (seen.empty()) return nullptr;
  if (_skill.cardsAhead > 0) return planner.bestOf(seen);
  return seen[static_cast<std::size_t>(_random.next() * static_cast<double>(seen.size()))];
}

double Player::thinkSeconds() {
  constexpr double Shortest = 0.5;  // of the average; the longest is as far above it
  // The factor runs from 0.5 to 1.5, so the average stays the skill's own.
  return _haste * _skill.thinkSeconds * (Shortest + _random.next() * 2 * (1 - Shortest));
}
