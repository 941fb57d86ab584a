/*
 * Keeps the player's achievements, counts progress on them as he plays, and decides when a toast
 * is due. The server's reply replaces the whole list, and a pushed record replaces or adds one
 * entry. Between those, cleared cards and used items are turned into objectives, and each
 * objective advances the one open achievement that the counted map holds for it. Whatever changes
 * an entry goes through countWhileOpen(), which keeps that map right. List and map belong to the
 * player, in an OfPlayer.
 */
#include "game/hole/achievements/Achievements.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <map>

#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/server/Gateway.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/shell/GameNews.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/board/GameCard.h"
#include "game/services/friends/FriendsList.h"

namespace {

using messages::GetAchievementsReply;

// Both members share the same entries, so progress set through counted shows in the list as well.
struct AchievementState {
  Achievements::List list;
  std::map<AchievementObjective, Achievements::Entry> counted;  // the open one that an objective advances
};

OfPlayer<AchievementState> achievementState;

Achievements::List wrapRecords(const GetAchievementsReply& reply) {
  Achievements::List list;
  for (const auto& record : reply.achievements()) list.push_back(std::make_shared<PlayerAchievement>(record));
  return list;
}

double sortKey(const Achievements::Entry& achievement) {
  constexpr double Claimable = 1000, PerLevel = 10;
  // Claimable ones come first, then open ones, then those already claimed. At level 2 with half a
  // tier done the keys are 1020.5, 20.5 and -979.5, so within a group the level decides before the
  // progress.
  const double standing = !achievement->completed()         ? 0
                          : achievement->hasClaimedReward() ? -Claimable
                                                            : Claimable;
  return standing + achievement->level() * PerLevel + achievement->getTierProgress();
}

void sortAchievements() {
  // Highest key first. The sort is stable, so entries with equal keys keep their places and do not
  // jump about in the list.
  std::ranges::stable_sort(achievementState->list, std::greater<>(), &sortKey);
}

Achievements::Entry countedFor(AchievementObjective objective) {
  const auto& counted = achievementState->counted;
  const auto found = counted.find(objective);
  return found == counted.end() ? nullptr : found->second;
}

void countWhileOpen(const Achievements::Entry& achievement) {
  const auto objective = achievement->objective();
  if (!objective) return;
  // An open achievement takes its objective over from whichever was there. A completed one gives
  // it up only if the entry is its own, by id: if tier records A and B share an objective and B is
  // counted, a completed A leaves B alone.
  if (!achievement->completed()) {
    achievementState->counted[*objective] = achievement;
  } else if (const auto counted = countedFor(*objective); counted && counted->id() == achievement->id()) {
    achievementState->counted.erase(*objective);
  }
}

void replaceAll(const GetAchievementsReply& reply) {
  *achievementState = {.list = wrapRecords(reply), .counted = {}};
  // Runs in the order of the reply, before the sort, so of several open ones with the same
  // objective the last in the reply is counted.
  for (const Achievements::Entry& achievement : achievementState->list) countWhileOpen(achievement);
  sortAchievements();
  GameNews::strip.tell();
  if (const auto own = FriendsList::getSelfData()) own->Achievements = achievementState->list;
}

std::optional<AchievementObjective> suitObjective(const GameCard& card) {
  if (card.Suit == GameCard::SUIT_CLUBS) return AchievementObjective::CLUB;
  if (card.Suit == GameCard::SUIT_SPADES) return AchievementObjective::SPADE;
  if (card.Suit == GameCard::SUIT_DIAMONDS) return AchievementObjective::DIAMOND;
  if (card.Suit == GameCard::SUIT_HEARTS) return AchievementObjective::HEART;
  return std::nullopt;
}

std::optional<AchievementObjective> hazardObjective(const GameCard& card) {
  // A hazard with an achievement of its own goes before the sand trap, so a card with both counts
  // for the hazard only. If the hazard has none, or there is no hazard, a sand trap counts as
  // SAND.
  const auto objective = card.hasHazard() ? traitsOf(card.HazardType).achievement : std::nullopt;
  return objective || !card.IsSandTrap ? objective : AchievementObjective::SAND;
}

}  // namespace

// The list.

const Achievements::List& Achievements::achievements() {
  return achievementState->list;
}

int Achievements::getNumUnclaimedRewards() {
  const auto isUnclaimed = [](const Entry& entry) {
    return entry->completed() && !entry->hasClaimedReward();
  };
  return static_cast<int>(std::ranges::count_if(achievements(), isUnclaimed));
}

void Achievements::getAchievements(const Outcome& onComplete) {
  const auto take = [done = onComplete.weak()](const Gateway::Error* error,
                                               const GetAchievementsReply* reply) {
    // Without a reply the old list stays. With one it is replaced before done runs, so the caller
    // can read the new list there.
    if (reply) replaceAll(*reply);
    done(error);
  };
  Gateway::ask<GetAchievementsReply>(messages::GetAchievements(), take);
}

void Achievements::getFriendAchievements(const std::shared_ptr<FriendData>& player,
                                         const Callback<>& onComplete) {
  constexpr int MostOfFriend = 5;
  messages::GetAchievements request;
  *request.mutable_user_id() = player->Userid;
  request.set_max(MostOfFriend);
  request.set_completed(true);
  Gateway::ask<GetAchievementsReply>(
      request, [player, done = onComplete.weak()](const Gateway::Error*, const GetAchievementsReply* reply) {
        // Unlike the player's own list, a friend's is emptied when no reply comes. The captured
        // pointer keeps the friend's data alive until then.
        player->Achievements = reply ? wrapRecords(*reply) : List();
        done();
      });
}

void Achievements::addAchievement(const Entry& achievement) {
  countWhileOpen(achievement);
  List& list = achievementState->list;
  // A known id gets the new object in its old place, so the list has no duplicates.
  // countWhileOpen() has already pointed the map to the same object if it is open; otherwise
  // counting would go on in the one that was replaced.
  const auto known = std::ranges::find(list, achievement->id(), &PlayerAchievement::id);
  if (known == list.end()) {
    list.push_back(achievement);
  } else {
    *known = achievement;
  }
  sortAchievements();
}

void Achievements::onPushed(const messages::Achievement& record) {
  const auto achievement = std::make_shared<PlayerAchievement>(record);
  addAchievement(achievement);
  // The toast is for the tier before the current one: a record at tier 2 announces tier 1. At tier
  // 0 this gives -1, which showAchievementNotification() turns away.
  showAchievementNotification(*achievement, achievement->getCurrentTier() - 1);
}

// Counting.

void Achievements::onClearCard(const GameCard& card) {
  // One card may count up to three times: a heart with a sand trap and no hazard advances CARD,
  // HEART and SAND.
  addAchievementProgress(AchievementObjective::CARD, 1);
  if (const auto suit = suitObjective(card)) addAchievementProgress(*suit, 1);
  if (const auto hazard = hazardObjective(card)) addAchievementProgress(*hazard, 1);
}

void Achievements::onUsePowerup(const messages::PremiumItem& item) {
  if (item.category() == PremiumItems::CATEGORY_BUNDLE) return;  // what it holds is used, not the offer
  if (const auto objective = objectiveFromName(item.name())) addAchievementProgress(*objective, 1);
}

void Achievements::addAchievementProgress(AchievementObjective objective, int delta) {
  const Entry counted = countedFor(objective);
  if (!counted || delta <= 0) return;
  // Added in 64 bits and then capped, as an int could overflow: 2147483640 + 10 becomes
  // 2147483647.
  const std::int64_t sum = std::int64_t{counted->progress()} + delta;
  setAchievementProgress(objective,
                         static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max())));
}

void Achievements::setAchievementProgress(AchievementObjective objective, int value) {
  const Entry counted = countedFor(objective);
  // Progress only grows here; an equal or smaller value changes nothing. An objective with no open
  // achievement is passed over.
  if (!counted || value <= counted->progress()) return;
  if (value > counted->getCurrentTierTarget())
    showAchievementNotification(*counted, counted->getCurrentTier());
  counted->setProgress(value);
  // If the new progress completes the achievement, it leaves the map here, and further counts for
  // its objective find nothing until another open one arrives.
  countWhileOpen(counted);
}

void Achievements::showAchievementNotification(PlayerAchievement& achievement, int tier) {
  if (tier < 0 || tier >= achievement.tierCount()) return;
  // Before the unlock hole there is no toast, and the tier is not marked as seen either; counting
  // goes on regardless.
  if (PlayerItems::getCurrentHoleID() < GameSettings::AchievementsUnlockHole) return;
  if (achievement.hasClaimedReward() || achievement.hasSeenNotification(tier)) return;
  // The toast takes a copy. The mark below goes on the caller's achievement, so another call with
  // it for the same tier ends at the check above.
  make<AchievementNotification>(achievement, tier)->show();
  achievement.setSeenNotification(tier);
}
