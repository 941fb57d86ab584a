/*
 * Turns the moments of a hole into analytics events, with figures read from the board at the time
 * of the call. The public methods pick a name and a set of figures, and the private report methods
 * add the categories under which the event is filed. Nothing is stored here, so the caller's
 * timing decides what the figures say: an event sent after the board has been cleaned up or dealt
 * anew describes that later state. A figure that does not apply is mostly sent as "n/a" rather
 * than left out, which keeps the set of keys steady.
 */
#include "game/hole/board/HoleEvents.h"

#include <algorithm>

#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/TournamentEvent.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/LeanPlum.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/services/Locale.h"

namespace {

// The three keys are written with or without a challenge. The completed figure is a boolean in the
// one case and text in the other, hence the explicit Values.
void addChallenge(ValueMap& figures, const GameBoard& board) {
  const auto& challenge = board.Holechallenge;
  figures["challenge_name"] = challenge ? plainLowerCase(board.Hole->getChallengeType()) : "n/a";
  figures["challenge_completed"] = challenge ? Value(challenge->isMet()) : Value("n/a");
  figures["challenge_status"] = challenge ? challenge->getMaxProgress() : "n/a";
}

// Tells three cases apart: "n/a" for a locked item, "no" for one that could have been used but was
// not, and otherwise the count, such as "2".
std::string powerupUseInHole(int itemId) {
  if (PremiumItems::isLocked(itemId)) return "n/a";
  const int count = PlayerItems::getInventoryItemUsedCount(itemId);
  return count > 0 ? std::to_string(count) : "no";
}

bool hasHazardLeft(const GameBoard& board) {
  return std::ranges::any_of(board.tableauCards(), [](const auto& card) { return card->hasHazard(); });
}

// Joins the configured lengths, so 5 and 7 become "5, 7". An empty setting gives the default
// length instead of an empty text.
std::string superStreakLengths() {
  std::string lengths;
  for (const Value& length : GameSettings::GreatShotCount) {
    lengths += (lengths.empty() ? "" : ", ") + std::to_string(toWholeNumber(numberOf(length)));
  }
  return lengths.empty() ? std::to_string(GameSettings::DefaultGreatShotCount) : lengths;
}

// The meter's figures count when the item is unlocked and some bonus is set. The helper and card
// figures depend on the kind of bonus as well, so a meter that pays helpers sends "n/a" for the
// cards, and the other way round.
void addSuperStreakFigures(ValueMap& figures, const MiniLog& log) {
  constexpr int GreatShot = PremiumItems::ITEMID_GREATSHOT;
  const std::string bonus = GameSettings::GreatShotBonusType();
  const bool hasMeter = !PremiumItems::isLocked(GreatShot) && bonus != GameSettings::GREAT_SHOT_NONE;
  const bool paysHelpers = hasMeter && bonus == GameSettings::GREAT_SHOT_HELPER;
  const bool paysCards = hasMeter && bonus == GameSettings::GREAT_SHOT_PLUS_CARDS;
  const auto count = [](bool applies, int number) { return applies ? std::to_string(number) : "n/a"; };
  const int used = PlayerItems::getInventoryItemUsedCount(GreatShot);
  figures["super_streak_count"] = count(hasMeter, log.NumSuperStreaks);
  figures["super_streak_points"] = count(hasMeter, log.TotalSuperStreakPoints);
  figures["super_streak_meter_count"] = count(hasMeter, log.NumSuperStreakMeterFills);
  // Helpers won are those still in the inventory plus those used: 1 left and 2 used make 3.
  figures["super_streak_won"] = count(paysHelpers, PlayerItems::getInventoryItemCount(GreatShot) + used);
  figures["super_streak_used"] = count(paysHelpers, used);
  figures["draw_pile_cards"] = count(paysCards, log.NumSuperStreakPlusCardsEarned);
  figures["super_streak_array"] = hasMeter ? superStreakLengths() : "n/a";
}

}  // namespace

// Moments.

void HoleEvents::holeOpened() const {
  reportTutorialHole(_board.Hole->id, "begin", "step_begin", holeFigures());
}

void HoleEvents::holeStarted() const {
  const int hole = _board.Hole->id;
  EventUtils::logLevelStart(std::to_string(hole));
  LeanPlum::track("hole_start", hole, "", holeFigures());
}

void HoleEvents::tableauBegun() const {
  reportQuest("tableau_begin", "quest_begin", holeFigures());
}

// Mirrors itemUsed: both send "cards_drawn", but the draw count goes under the normal name here
// and under the powerup name there, with "n/a" for the other.
void HoleEvents::cardsDrawn() const {
  reportDraws("cards_drawn_normal", "cards_drawn_powerup", "n/a");
}

void HoleEvents::powerupDrawn(int itemId) const {
  const auto* item = PremiumItems::getItem(itemId);
  // An id that no item has sends nothing.
  if (!item) return;
  EventUtils::customEvent(EventUtils::powerupNameToEventName(item->name()), 1, 1,
                          {"items", "item_added", "power_up_award"}, buildGamePlayRollUp());
}

// Sent while the beta events are switched on in the settings; cardsDrawn has no such condition.
void HoleEvents::itemUsed(const messages::PremiumItem& item) const {
  if (!GameSettings::KontagentBetaEventsEnabled) return;
  reportDraws("cards_drawn_powerup", "cards_drawn_normal", EventUtils::powerupNameToEventName(item.name()));
}

// Static because an item can be lost with no board around, in which case the figures are empty.
void HoleEvents::itemLost(const messages::PremiumItem& item, int units) {
  EventUtils::customEvent(EventUtils::powerupNameToEventName(item.name()) + "_lost", units, 1,
                          {"items", "item_added_lost", "power_up_award_lost"}, currentRollUp());
}

// Two events go out under the same name. They differ in their categories, quests and card count,
// and in their figures.
void HoleEvents::tableauCleared() const {
  reportQuest("tableau_complete", "quest_complete", buildGamePlayRollUp());
  logCardTrackingEvent("tableau_complete");
}

void HoleEvents::streaksEnded() const {
  EventUtils::customEvent("super_streak", 1, 1, {"game_play_tuning", "super_streak_play", "n/a"},
                          buildStreakEvent());
}

// One roll-up serves both services, so they report the same state.
void HoleEvents::holeCompleted() const {
  const ValueMap figures = buildGamePlayRollUp();
  reportTutorialHole(_board.Hole->id, "complete", "step_complete", figures);
  LeanPlum::track("hole_complete", _board.Hole->id, "", figures);
}

// The hole figure differs between these events. When hole 4 opens hole 5, the first two carry 5,
// while the tutorial event is named after hole 5 but has the roll-up of hole 4, which is still on
// the board.
void HoleEvents::holeUnlocked(int holeId) const {
  ValueMap figures;
  figures["hole"] = holeId;
  reportQuest("hole_unlock", "quest_unlock", figures);
  LeanPlum::advance("hole_unlock", std::to_string(holeId), figures);
  reportTutorialHole(holeId, "unlock", "step_begin", buildGamePlayRollUp());
}

// The course is read from its first hole, which the caller has already checked against the
// player's stars.
void HoleEvents::courseUnlocked(const HoleDescriptor& firstHole) const {
  ValueMap figures;
  figures["course"] = firstHole.courseID;
  figures["purchase"] = "no";
  reportQuest("course_unlock", "quest_unlock", figures);
}

// Must run before the board is cleaned up, since the roll-up and the card event read the cards and
// the hole.
void HoleEvents::holeExited() const {
  const ValueMap figures = buildGamePlayRollUp();
  reportQuest("tableau_exited", "quest_exited", figures);
  reportTutorialHole(_board.Hole->id, "exited", "step_exited", figures);
  logCardTrackingEvent("tableau_exited");
  LeanPlum::track("hole_exit", _board.Hole->id, "", figures);
}

// Returns the figures so that holeAbandoned can send the same ones after the end has changed the
// board. The card event is left to the caller, which sends it when the hole is not counted as
// cleared after all.
ValueMap HoleEvents::holeGivenUp() const {
  const ValueMap figures = buildGamePlayRollUp();
  reportQuest("tableau_abandoned", "quest_abandoned", figures);
  reportTutorialHole(_board.Hole->id, "abandoned", "step_abandoned", figures);
  return figures;
}

void HoleEvents::holeAbandoned(const ValueMap& figures) const {
  LeanPlum::track("hole_abandon", _board.Hole->id, "", figures);
}

void HoleEvents::reportDraws(const std::string& drawsName, const std::string& otherName,
                             const std::string& item) const {
  ValueMap figures = buildGamePlayRollUp();
  // The card figures are laid over the roll-up, so they win if a key is in both.
  for (const auto& figure : cardFigures(drawsName)) figures[figure.key] = figure.value;
  figures[otherName] = "n/a";
  figures["power_up_used"] = item;
  EventUtils::customEvent("cards_drawn", 1, 1, {"beta_test", "game_play_tune", "play_mechanic"}, figures);
}

void HoleEvents::reportQuest(const std::string& name, const std::string& step,
                             const ValueMap& figures) const {
  EventUtils::customEvent(name, 1, 1, {"story", "quests", step}, figures);
}

// Of the first course.
void HoleEvents::reportTutorialHole(int holeId, const std::string& moment, const std::string& step,
                                    const ValueMap& figures) const {
  constexpr int LastTutorialHole = 18;
  // Later holes pass through silently, so callers need not check: winning hole 18 unlocks 19 and
  // sends no tutorial event.
  if (holeId > LastTutorialHole) return;
  EventUtils::customEvent("tutorial_hole_" + std::to_string(holeId) + "_" + moment, 1, 1,
                          {"story", "tutorial", step}, figures);
}

// Figures.

ValueMap HoleEvents::holeFigures() const {
  ValueMap figures;
  figures["hole"] = _board.Hole->id;
  figures["tableau"] = _board.CurrentRound;
  return figures;
}

// The caller names the key of the draw count, which lets reportDraws file the same number as
// normal or powerup draws. Playable cards are those open cards that fit the current discard, so
// they never outnumber the cards face up.
ValueMap HoleEvents::cardFigures(const std::string& drawsName) const {
  const auto& open = _board.ClickableCards;
  const auto isPlayable = [&](const auto& card) { return card->isPlayableOn(_board.CurrentDiscard); };
  ValueMap figures;
  figures[drawsName] = _board.DrawCount;
  figures["cards_face_up"] = static_cast<int>(open.size());
  figures["playable_cards"] = static_cast<int>(std::ranges::count_if(open, isPlayable));
  return figures;
}

void HoleEvents::logCardTrackingEvent(const std::string& name) const {
  const std::string deviceId = ZIREvaInterface::getDeviceProfile()["tavudid"].text();
  ValueMap figures;
  figures["tavudid"] = deviceId.empty() ? "n/a" : deviceId;
  // Without a draw pile the bucket is sent as 0.
  figures["card_bucket"] = _board.Draw ? _board.Draw->length() : 0;
  figures["cards_drawn"] = _board.Minilog.NumCardsDrawnInTableau;
  figures["hole"] = _board.Hole->id;
  figures["tableau"] = _board.CurrentRound + 1;
  EventUtils::customEvent(name, 1, 1, {"card_count", "cards_drawn", "n/a"}, figures);
}

// Needs a board with a hole, which currentRollUp checks before calling. The HUD and the tournament
// may be missing and then give 0 stars and "n/a".
ValueMap HoleEvents::buildGamePlayRollUp() const {
  const MiniLog& log = _board.Minilog;
  ValueMap figures;
  figures["hole"] = _board.Hole->id;
  figures["tableau"] = *HoleLayouts::CurrentLayoutIndex;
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
  figures["cards_remaining"] = _board.CardsOnBoard;
  // A tableau with no hazard card left says "yes", also when it never had one.
  figures["hazard_cleared"] = hasHazardLeft(_board) ? "no" : "yes";
  figures["star_earn_current"] = _board.NewHUD ? _board.NewHUD->getStarsEarned() : 0;
  const auto event = TournamentEvent::getEventForCourse(_board.Hole->courseID);
  const Tournament* const tournament = event ? event->getCurrentTournament() : nullptr;
  figures["tournament_id"] = tournament && tournament->id > 0 ? std::to_string(tournament->id) : "n/a";
  addChallenge(figures, _board);
  figures["5_card_used"] = powerupUseInHole(PremiumItems::ITEMID_PLUS5);
  // The counted powerups come from a table in EventUtils, so a new entry there adds a key to all
  // events that carry the roll-up.
  for (const auto& [itemId, name] : EventUtils::CountedPowerups) figures[name] = powerupUseInHole(itemId);
  return figures;
}

// The way to the roll-up for callers without a board at hand: no board, or a board without a hole,
// gives an empty map.
ValueMap HoleEvents::currentRollUp() {
  const auto board = currentBoard();
  return board && board->Hole ? board->events.buildGamePlayRollUp() : ValueMap();
}

ValueMap HoleEvents::buildStreakEvent() const {
  const MiniLog& log = _board.Minilog;
  ValueMap figures;
  // Sent as text here, while the roll-up sends the hole as a number.
  figures["hole"] = std::to_string(_board.Hole->id);
  figures["hole_status"] = log.EndHoleStatus;
  addSuperStreakFigures(figures, log);
  figures["highest_streak"] = std::to_string(log.HighestStreak);
  // Without any streak the average is 0, which avoids dividing by zero.
  figures["avarage_streak"] = std::to_string(log.NumStreaks ? log.NumStreakCards / log.NumStreaks : 0);
  return figures;
}
