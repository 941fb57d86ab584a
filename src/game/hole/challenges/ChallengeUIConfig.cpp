/*
 * Maps a challenge type to the look of its panel through a fixed table. The table and the default
 * entry are static and const, built on the first call, so the reference handed out stays good
 * after the call and is shared by all who ask for that type.
 */
#include "game/hole/challenges/ChallengeUIConfig.h"

#include <map>

#include "game/hole/challenges/HoleChallenge.h"

const ChallengeUIConfig& ChallengeUIConfig::of(std::string_view type) {
  constexpr const char *Diamonds = "suits_0001", *Hearts = "suits_0002", *Spades = "suits_0003",
                       *Clubs = "suits_0004", *Faces = "FaceCards", *No = "challenge_X",
                       *Pail = "cardPail_mc";
  // Equal to the header's default. It has to be spelled out wherever an entry sets a later field,
  // because the values are given by position.
  constexpr std::uint32_t Green = 0x005000;
  using enum Placement;
  using Type = HoleChallenge;
  static const ChallengeUIConfig Defaults;
  // An entry that stops early takes the header's defaults for the rest: RED gives only its icons,
  // so its bar starts at 90, is 168 wide and has text. Reordering the struct's fields would change
  // the meaning of these rows.
  static const std::map<std::string_view, ChallengeUIConfig> Configs = {
      {Type::RED, {{Diamonds, Hearts}}},
      {Type::BLACK, {{Spades, Clubs}}},
      {Type::DIAMONDS, {{Diamonds}}},
      {Type::NO_DIAMONDS, {{No, Diamonds}}},
      {Type::HEARTS, {{Hearts}}},
      {Type::NO_HEARTS, {{No, Hearts}}},
      {Type::SPADES, {{Spades}}},
      {Type::NO_SPADES, {{No, Spades}}},
      {Type::CLUBS, {{Clubs}}},
      {Type::NO_CLUBS, {{No, Clubs}}},
      {Type::FACE, {{Faces}}},
      {Type::NO_FACE, {{No, Faces}}},
      {Type::STREAK, {{Pail}, LeftNoScale}},
      // icons, placement; bar: shown, colour, x, width; text: shown, right end
      {Type::ALTERNATE, {{"challengeIcon_red_black"}, Left, true, Green, 90, 100, true, 264}},
      {Type::DRAWLIMIT, {{Pail}, LeftNoScale, true, Green, 60, 200, true, 160}},
      {Type::SCORE, {{"challenge_star"}, LeftNoScale, true, Green, 60, 200, true, 205}},
      {Type::FLAWLESS, {{"fire_flawless0001"}, Right, true, 0x00508C, 30, 180, true, 160}},
      {Type::FIRE, {{"fire_flawless0002"}, Right, true, 0x966400, 30, 180, false}},
      {Type::TARVO, {{"flawlessIcon"}, Right, true, Green, 30, 180, false}},
      {Type::ASCENDING, {{"challenge_arrowas0001"}, Left, true, Green, 60, 0, true, 264}},
      {Type::DESCENDING, {{"challenge_arrowas0002"}, Left, true, Green, 60, 0, true, 264}},
      {Type::CLEARTAB, {{}, Left, false, Green, 0, 0, false}},
      {Type::NO_MISTAKES, {{}, Left, true, 0x144B00, 15, 243, false}},
  };
  const auto found = Configs.find(type);
  // SWEEPER has no row, so it gets the defaults too: a bar and text, but no icons.
  return found == Configs.end() ? Defaults : found->second;
}
