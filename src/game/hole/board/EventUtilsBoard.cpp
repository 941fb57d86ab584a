// The figures of the hole in play that the game's events carry.

#include <algorithm>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/services/Locale.h"

namespace {

// All three keys are written even without a challenge, then as "n/a", so the set of figures stays
// the same from hole to hole. The name comes from the hole, the other two from the challenge
// itself.
void addChallenge(ValueMap& figures, const GameBoard& board) {
  const auto& challenge = board.Holechallenge;
  figures["challenge_name"] = challenge ? plainLowerCase(board.Hole->getChallengeType()) : "n/a";
  // Both branches are wrapped in Value because a truth value and a text have no common type.
  figures["challenge_completed"] = challenge ? Value(challenge->isMet()) : Value("n/a");
  figures["challenge_status"] = challenge ? challenge->getMaxProgress() : "n/a";
}

// Gives one of three answers: "n/a" for an item still locked, "no" for one that is unlocked but
// unused, and otherwise the count as text, such as "2".
std::string powerupUseInHole(int itemId) {
  if (PremiumItems::isLocked(itemId)) return "n/a";
  const int count = PlayerItems::getInventoryItemUsedCount(itemId);
  return count > 0 ? std::to_string(count) : "no";
}

// Looks at the cards still on the table, so an empty table has no hazard left.
bool hasHazardLeft(const GameBoard& board) {
  return std::ranges::any_of(board.tableauCards(), [](const auto& card) { return card->hasHazard(); });
}

// Joins the configured lengths into one text, so 5 and 7 would give "5, 7". An empty list falls
// back to the single default length.
std::string superStreakLengths() {
  std::string lengths;
  for (const Value& length : GameSettings::GreatShotCount) {
    lengths += (lengths.empty() ? "" : ", ") + std::to_string(toWholeNumber(numberOf(length)));
  }
  return lengths.empty() ? std::to_string(GameSettings::DefaultGreatShotCount) : lengths;
}

// The meter counts as present if its item is unlocked and a bonus type is set. The bonus type then
// decides which figures apply: with helpers as the bonus, draw_pile_cards is "n/a", and with cards
// as the bonus, the won and used figures are.
void addSuperStreakFigures(ValueMap& figures, const MiniLog& log) {
  constexpr int GreatShot = PremiumItems::ITEMID_GREATSHOT;
  const std::string bonus = GameSettings::GreatShotBonusType();
  const bool hasMeter = !PremiumItems::isLocked(GreatShot) && bonus != GameSettings::GREAT_SHOT_NONE;
  const bool paysHelpers = hasMeter && bonus == GameSettings::GREAT_SHOT_HELPER;
  const bool paysCards = hasMeter && bonus == GameSettings::GREAT_SHOT_PLUS_CARDS;
  // Numbers are turned into text so that the same key can also carry "n/a".
  const auto count = [](bool applies, int number) { return applies ? std::to_string(number) : "n/a"; };
  const int used = PlayerItems::getInventoryItemUsedCount(GreatShot);
  figures["super_streak_count"] = count(hasMeter, log.NumSuperStreaks);
  figures["super_streak_points"] = count(hasMeter, log.TotalSuperStreakPoints);
  figures["super_streak_meter_count"] = count(hasMeter, log.NumSuperStreakMeterFills);
  // Won is what is still in the inventory plus what was used: 3 left and 2 used give 5.
  figures["super_streak_won"] = count(paysHelpers, PlayerItems::getInventoryItemCount(GreatShot) + used);
  figures["super_streak_used"] = count(paysHelpers, used);
  figures["draw_pile_cards"] = count(paysCards, log.NumSuperStreakPlusCardsEarned);
  figures["super_streak_array"] = hasMeter ? superStreakLengths() : "n/a";
}

}  // namespace

void EventUtils::logCardTrackingEvent(const GameBoard& board, const std::string& name) {
  const std::string deviceId = ZIREvaInterface::getDeviceProfile()["tavudid"].text();
  ValueMap figures;
  figures["tavudid"] = deviceId.empty() ? "n/a" : deviceId;
  // Without a deck the count is 0.
  figures["card_bucket"] = board.Draw ? board.Draw->length() : 0;
  figures["cards_drawn"] = board.Minilog.NumCardsDrawnInTableau;
  figures["hole"] = board.Hole->id;
  // CurrentRound starts at 0, so the first tableau is reported as 1.
  figures["tableau"] = board.CurrentRound + 1;
  customEvent(name, 1, 1, {"card_count", "cards_drawn", "n/a"}, figures);
}

// Must be built before GameBoard::reset, which clears the Minilog that most of these figures come
// from.
ValueMap EventUtils::buildGamePlayRollUp(const GameBoard& board) {
  const MiniLog& log = board.Minilog;
  ValueMap figures;
  figures["hole"] = board.Hole->id;
  // Unlike in logCardTrackingEvent, this is the index of the layout and not the number of the
  // round.
  figures["tableau"] = HoleLayouts::CurrentLayoutIndex;
  figures["cards_played_in_tarvo_mode"] = log.NumCardsPlayedInTarvoMode;
  figures["cards_played_in_fire_mode"] = log.NumCardsPlayedInFireMode;
  figures["cards_played_in_flawless"] = log.NumCardsPlayedInFlawless;
  figures["entry_count_tarvo"] = log.EntryCountTarvo;
  figures["entry_count_fire"] = log.EntryCountFire;
  figures["entry_count_flawless"] = log.EntryCountFlawless;
  figures["fire_mode_time"] = log.FireModeTime;
  figures["tarvo_mode_time"] = log.TarvoModeTime;
  figures["explosive_shot"] = log.NumCardsClearedByExplosiveShot;
  figures["lucky_shot"] = log.NumCardsClearedByLucky;
  figures["pelican_bill"] = log.NumCardsClearedByPelican;
  figures["sky_ball"] = log.NumCardsClearedBySkyball;
  figures["worm_burner"] = log.NumCardsClearedByWorm;
  figures["mistakes"] = log.NumMistakes;
  figures["cards_remaining"] = board.CardsOnBoard;
  // Also "yes" for a hole that had no hazard to begin with.
  figures["hazard_cleared"] = hasHazardLeft(board) ? "no" : "yes";
  figures["star_earn_current"] = board.NewHUD ? board.NewHUD->getStarsEarned() : 0;
  // Outside a tournament the ID stays 0, which the next line reports as "n/a".
  const int tournament = board.Hole->isTournament() ? TournamentEvent::getCurrentTournamentID() : 0;
  figures["tournament_id"] = tournament > 0 ? std::to_string(tournament) : "n/a";
  addChallenge(figures, board);
  figures["5_card_used"] = powerupUseInHole(PremiumItems::ITEMID_PLUS5);
  // The table supplies both the item and the key, and each item follows the same three answers as
  // the one above.
  for (const auto& [itemId, name] : CountedPowerups) figures[name] = powerupUseInHole(itemId);
  return figures;
}

// Like the roll-up, this reads the Minilog and must come before it is reset. Hole, highest and
// average streak are sent as text here, while the roll-up passes the hole's id as it is.
ValueMap EventUtils::buildStreakEvent(const GameBoard& board) {
  const MiniLog& log = board.Minilog;
  ValueMap figures;
  figures["hole"] = std::to_string(board.Hole->id);
  figures["hole_status"] = log.EndHoleStatus;
  addSuperStreakFigures(figures, log);
  figures["highest_streak"] = std::to_string(log.HighestStreak);
  // Cards per streak: 12 cards in 4 streaks give 3. A hole without a streak reports 0 instead of
  // dividing by zero.
  figures["avarage_streak"] = std::to_string(log.NumStreaks ? log.NumStreakCards / log.NumStreaks : 0);
  return figures;
}
