/*
 * Turns a hole's challenge into changes of a player's habits: how much is overlooked, how long a
 * move takes, how far to plan. keepRunGoing() also holds back cards that would end a run.
 */
#include "autoplay/Pursuit.h"

#include <algorithm>

#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/RunChallenge.h"

Pursuit Pursuit::of(const GameBoard& board) {
  constexpr double Careful = 0.15, Slow = 1.5, Fast = 0.35;
  const HoleChallenge& challenge = *board.Holechallenge;
  // Stands before the return for met challenges, so that the last draw gets full attention either
  // way.
  if (challenge.type == HoleChallenge::DRAWLIMIT) {
    const bool isLastDraw = challenge.progress().missing() <= 1;
    return {.overlooking = isLastDraw ? 0.0 : 1.0};
  }
  if (challenge.isMet() || challenge.hasFailed()) return {};
  if (challenge.type == HoleChallenge::STREAK) return {.overlooking = Careful, .cardsFurther = 2};
  if (challenge.type == HoleChallenge::FIRE) return {.thinking = Fast};
  if (challenge.type == HoleChallenge::TARVO) return {.overlooking = Careful, .thinking = Fast};
  if (challenge.type == HoleChallenge::NO_MISTAKES || challenge.type == HoleChallenge::FLAWLESS)
    return {.overlooking = Careful, .thinking = Slow};
  return {};
}

GameCard::List Pursuit::keepRunGoing(const GameBoard& board, const GameCard::List& playable) {
  constexpr int CardsADraw = 3;  // what a draw has to bring if the pile is to last
  const auto* const run = dynamic_cast<const RunChallenge*>(board.Holechallenge.get());
  if (!run || run->isMet() || run->hasFailed()) return playable;

  GameCard::List counting, harmless;
  for (const GameCard::Ptr& card : playable) {
    // These may be played without ending the run, though they don't add to it.
    const bool isIgnored = card->isCritter() || card->HazardType == HazardKind::ROUGH ||
                           card->HazardType == HazardKind::SANDWEDGE;
    if (isIgnored) {
      harmless.push_back(card);
    } else if (run->counts(*card, board.CurrentDiscard.get())) {
      counting.push_back(card);
    }
  }
  if (!counting.empty()) return counting;
  const auto [reached, target] = run->progress();
  // Of a target of 10, a run of 4 is kept, as 12 >= 10, but one of 3 is not.
  const bool isWorthKeeping = reached > 0 && 3 * reached >= target;
  // With 4 cards in the pile, 11 left in the hole allow a draw and 12 don't.
  const bool canSpareADraw = CardsADraw * board.Draw->length() > board.getNumberRemainingCardsInHole();
  // An empty list makes Player::chooseMove() draw, and canSpareADraw means that the pile isn't
  // empty.
  return isWorthKeeping && canSpareADraw ? harmless : playable;
}
