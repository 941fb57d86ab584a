#pragma once

#include <optional>
#include <string>

#include "platform/data/Value.h"

// How one hole is played: its tableaus, its challenge, its stars, its draw pile. GameSettings::Holes holds
// one for every hole; documents replace it whole, the server may also change single fields.
class HoleSettings {
 public:
  explicit HoleSettings(int id) : holeid(id) {}

  // Fills the fields from an entry of a hole settings document or a course description.
  HoleSettings& initFromJSONObject(const ValueMap& entry);

  // The kinds of critter cards that may be dealt, by number: the hole's own list, or those that have been
  // introduced by now.
  ValueList bonusCards() const;
  void setBonusCards(ValueList kinds) { _ownBonusCards = std::move(kinds); }

  int holeid;
  ValueList layouts;      // layout ids of the tableaus, in play order
  std::string challenge;  // such as "clearTab", "getScore"
  int challengeParam = 0;
  int unlockStars = 0;     // stars that the player needs to enter
  ValueList starCriteria;  // scores of one, two and three stars; empty: computed from the layouts
  int drawPileCount = 0;
  std::optional<ValueList> powerupProbs;  // weights of the eight power-up kinds
  std::optional<ValueList> powerupDrop;   // percent, by slot
  std::string tutorial;                   // what the hole introduces

 private:
  std::optional<ValueList> _ownBonusCards;
};
