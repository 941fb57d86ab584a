/*
 * Fills a hole's settings from its document entry and replaces missing values with defaults, some
 * taken from the settings and some worked out from the hole's id. The id is therefore read first.
 */
#include "game/core/settings/HoleSettings.h"

#include <algorithm>
#include <cmath>

#include "game/core/settings/CritterKind.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ValueConversion.h"

namespace {

constexpr int HolesPerCourse = 18;
// Even here the stars worked out below stay within 2,000,000,000, under the int limit of
// 2,147,483,647.
constexpr int HighestHoleId = 1000000000;  // what is worked out from an id still fits

int wholeNumber(const Value& value) {
  return toWholeNumber(numberOf(value));
}

// The first hole of every course but the first asks for two stars for each hole before it, in full tens.
int defaultUnlockStars(int holeId) {
  if (holeId <= 1 || holeId % HolesPerCourse != 1) return 0;
  // For hole 19: 2 * 18 / 10 is 3.6, rounded up to 4, so 40 stars.
  return static_cast<int>(std::ceil(2.0 * (holeId - 1) / 10)) * 10;
}

std::optional<ValueList> listIn(const ValueMap& entry, std::string_view key) {
  const Value& value = entry[key];
  // Keeps a missing list apart from an empty one: an empty "bonus_cards" means no critters, a
  // missing one lets bonusCards() choose.
  if (value.kind() != Value::Kind::List) return std::nullopt;
  return value.list();
}

}  // namespace

HoleSettings& HoleSettings::initFromJSONObject(const ValueMap& entry) {
  // A missing id or 0 keeps the one given at construction.
  if (const int id = wholeNumber(entry["id"])) holeid = std::min(id, HighestHoleId);
  layouts = entry["layouts"].list();
  challenge = entry["challenge"].text();
  challengeParam = wholeNumber(entry["challenge_param"]);
  unlockStars = wholeNumber(entry["unlock_stars"]);
  if (unlockStars == 0) unlockStars = defaultUnlockStars(holeid);
  starCriteria = entry["star_criteria"].list();
  drawPileCount = wholeNumber(entry["draw_pile_count"]);
  if (drawPileCount == 0) drawPileCount = GameSettings::DrawPileCount;
  _ownBonusCards = listIn(entry, "bonus_cards");
  powerupProbs = listIn(entry, "powerup_probs");
  if (const int percent = wholeNumber(entry["powerup_drop"])) {
    powerupDrop.emplace();
    for (const Value& factor : GameSettings::PowerupDropProbs) {
      // With 50 percent, a factor of 0.5 gives 25.
      powerupDrop->emplace_back(percent * factor.number());
    }
  }
  tutorial = entry["tutorial"].text();
  return *this;
}

ValueList HoleSettings::bonusCards() const {
  if (_ownBonusCards) return *_ownBonusCards;
  ValueList kinds;
  for (const CritterTraits& critter : AllCritters) {
    // Worked out at each call, so a first hole moved later counts at once.
    if (critter.firstHole && holeid >= firstHoleOf(critter)) kinds.emplace_back(valueOf(critter.kind));
  }
  return kinds;
}
