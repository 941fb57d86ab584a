/*
 * Counts what happens in a hole and keeps a trail of short event codes in the order they came.
 * Fire and Tarvo times need their calls in pairs: the start notes the clock, the end adds the
 * seconds since. Cleared cards, entries into a mode and new best streaks also go on to the
 * achievements, after the counters have been raised.
 */
#include "game/hole/board/MiniLog.h"

#include "game/core/settings/HazardKind.h"
#include "game/hole/achievements/Achievements.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

// Runs on in a pause.
double now() {
  return Platform::the().clock->runTimeMs();
}

// Whole seconds: what is over is lost at each end of a mode.
int addSecondsSince(int total, double startMs) {
  // With 2 seconds so far and 1500 ms more, 3.5 becomes 3.
  return static_cast<int>(total + (now() - startMs) / 1000);
}

}  // namespace

void MiniLog::removeCard(const GameCard& card) {
  const auto board = PlayBoard::current();
  const bool isFire = board && board->fireMode();
  if (FlawlessMode::isFlawless()) {
    // Each card counts for one mode at most: Flawless and Fire together go to Tarvo alone.
    ++(isFire ? NumCardsPlayedInTarvoMode : NumCardsPlayedInFlawless);
  } else if (isFire) {
    ++NumCardsPlayedInFireMode;
  }
  ++NumCardsCleared;
  // A card without a known hazard or suit gives null and counts only in the total.
  if (int* count = kindCount(card)) ++*count;
  Achievements::onClearCard(card);
}

// A hazard counts as such and not by its suit.
int* MiniLog::kindCount(const GameCard& card) {
  switch (card.HazardType) {
    case HazardKind::ROUGH:
      return &NumRoughHazardsCleared;
    case HazardKind::WATER:
      return &NumWaterHazardsCleared;
    case HazardKind::SANDWEDGE:
      return &NumSandHazardsCleared;
    case HazardKind::CRABGRASS:
      return &NumCrabgrassHazardsCleared;
    case HazardKind::NONE:
      break;
  }
  switch (card.Suit) {
    case GameCard::SUIT_CLUBS:
      return &NumClubsCleared;
    case GameCard::SUIT_SPADES:
      return &NumSpadesCleared;
    case GameCard::SUIT_DIAMONDS:
      return &NumDiamondsCleared;
    case GameCard::SUIT_HEARTS:
      return &NumHeartsCleared;
    default:
      return nullptr;
  }
}

void MiniLog::draw(int num) {
  NumCardsDrawn += num;
  // This one starts again with each tableau, while the count above runs on through the hole.
  NumCardsDrawnInTableau += num;
}

void MiniLog::clearTableau() {
  _trail.emplace_back("N");
  NumCardsDrawnInTableau = 0;
}

void MiniLog::playBonusCard(const GameCard& card) {
  _trail.push_back("B" + std::to_string(card.Value));
}

void MiniLog::startFire() {
  _trail.emplace_back("I");
  ++EntryCountFire;
  _fireStartMs = now();
  Achievements::onEnterFire();
}

void MiniLog::endFire() {
  // Needs startFire before it: with the start still at 0, the whole running time would be added.
  FireModeTime = addSecondsSince(FireModeTime, _fireStartMs);
}

void MiniLog::startFlawless() {
  ++EntryCountFlawless;
  Achievements::onEnterFlawless();
}

void MiniLog::endFlawless() {
  // Flawless is noted as it ends, unlike Fire and Tarvo, which are noted as they start.
  _trail.emplace_back("F");
}

void MiniLog::startTarvo() {
  _trail.emplace_back("V");
  ++EntryCountTarvo;
  _tarvoStartMs = now();
  Achievements::onEnterTarvo();
}

void MiniLog::endTarvo() {
  TarvoModeTime = addSecondsSince(TarvoModeTime, _tarvoStartMs);
}

void MiniLog::setStreak(int streak) {
  // A streak that only equals the best isn't reported again.
  if (streak <= HighestStreak) return;
  HighestStreak = streak;
  Achievements::onUpdateStreak(streak);
}

std::string MiniLog::toString() const {
  std::string text;
  // The comma goes before each event but the first; an empty trail gives an empty string.
  for (const std::string& event : _trail) text += (text.empty() ? "" : ",") + event;
  return text;
}
