#pragma once

#include <cstdint>
#include <memory>

#include "autoplay/Skill.h"
#include "game/hole/board/GameCard.h"
#include "platform/core/Random.h"

class GameBoard;

// Chooses the moves of a hole as somebody of that skill would, from what lies face up and with an eye on its
// challenge, and says how long each takes.
//
//   Player player(Skill::All[Skill::Fair], seed);
//   if (const auto card = player.chooseMove(*board)) board->cardClicked(card);
//   wait(player.thinkSeconds());
class Player {
 public:
  Player(const Skill& skill, std::uint64_t seed, bool pursuesChallenge = true)
      : _skill(skill), _pursuesChallenge(pursuesChallenge), _random(seed) {}

  // A card of the tableau, or the draw pile. None when nothing is left to do.
  GameCard::Ptr chooseMove(GameBoard& board);
  double thinkSeconds();

 private:
  const Skill& _skill;
  const bool _pursuesChallenge;
  SeededRandom _random;
  double _haste = 1;  // on the time to think, as the challenge asked at the last move
};
