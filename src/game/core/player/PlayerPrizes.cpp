/*
 * Claims the player's prizes from the server and books what comes back. A claim goes out through
 * claimPrize, and one callback handles its answer: it clears the pending mark, notes whether the
 * claim must be kept, calls the caller's handler, then adds the goods and dispatches the events.
 * Two lists steer this: claims under way hold back a duplicate request, and unanswered ones are
 * merged into each new list of unclaimed prizes so that they can be claimed again.
 */
#include <algorithm>

#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/player/PlayerState.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/ServerLine.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"

namespace {

using messages::ClaimPrize;

void tell(const char* event, std::initializer_list<std::pair<const char*, int>> values) {
  ValueMap data;
  for (const auto& [key, value] : values) data[key] = value;
  PlayerItemsEvent told(event, std::move(data));
  KestrinTarvo::dispatch(told);
}

// The pointer leads into the vector of PlayerState, so it is good only until that list next
// changes.
const ClaimPrize* firstUnclaimed(ClaimPrize::PrizeReason reason) {
  const auto& prizes = PlayerItems::getUnclaimedPrizes();
  const auto found = std::find_if(prizes.begin(), prizes.end(),
                                  [&](const ClaimPrize& prize) { return prize.reason() == reason; });
  return found == prizes.end() ? nullptr : &*found;
}

// Prizes whose claim got no answer. The server may have granted them, and no longer lists them, but it
// answers the same claim again: the player is to see what he has won.
OfPlayer<std::vector<ClaimPrize>> unansweredClaims;
OfPlayer<std::vector<ClaimPrize>> claimsUnderWay;  // a second tap is the same claim

bool isIn(const std::vector<ClaimPrize>& prizes, const ClaimPrize& wanted) {
  return std::ranges::any_of(prizes, [&](const ClaimPrize& prize) {
    return prize.reason() == wanted.reason() && prize.id() == wanted.id();
  });
}

// `claimed` must not be an element of `prizes` itself, because erasing moves other elements over
// it while it is still being compared.
void forget(std::vector<ClaimPrize>& prizes, const ClaimPrize& claimed) {
  std::erase_if(prizes, [&](const ClaimPrize& prize) { return isIn({claimed}, prize); });
}

void noteAnswer(const ClaimPrize& claim, const NetError* error) {
  // Removed first, so that a claim that fails repeatedly stands in the list once at most.
  forget(*unansweredClaims, claim);
  // A refusal is an answer too, so only an error of another kind keeps the claim for later.
  const bool isLost = error && !ServerLine::isRefusal(*error);
  if (isLost && isIn(PlayerState::the().unclaimedPrizes, claim)) unansweredClaims->push_back(claim);
}

void receive(const messages::ClaimPrizeReply& reply, bool isCountedAlready) {
  // The server may have granted a repeated claim the first time, so the units added below could be
  // counted twice. Starting with true forces the refresh.
  bool hasOtherGoods = isCountedAlready;
  for (const messages::Prize& prize : reply.prize()) {
    if (!prize.has_type()) continue;  // of a newer server
    if (prize.type() == messages::Prize::ITEM) {
      PlayerState::the().inventory[prize.item_id()].purchased += prize.quantity();
    } else {
      hasOtherGoods = true;
    }
    // Quantity is what this prize added, not the new total.
    tell(PlayerItemsEvent::ItemUpdateEvent, {{"ID", prize.item_id()}, {"Quantity", prize.quantity()}});
  }
  // Coins, lives and the like: only the server knows what the player has now.
  if (hasOtherGoods) PlayerItems::refresh();
}

}  // namespace

void PlayerItems::setUnclaimedPrizes(std::vector<ClaimPrize> prizes) {
  for (const ClaimPrize& claim : *unansweredClaims) {
    if (!isIn(prizes, claim)) prizes.push_back(claim);
  }
  PlayerState::the().unclaimedPrizes = std::move(prizes);
}

const std::vector<ClaimPrize>& PlayerItems::getUnclaimedPrizes() {
  return PlayerState::the().unclaimedPrizes;
}

void PlayerItems::claimPrize(ClaimPrize::PrizeReason reason, int id, const ClaimHandler& done) {
  ClaimPrize message;
  message.set_reason(reason);
  message.set_id(id);
  message.set_version(KestrinTarvo::ClientBuild);
  // The handler of the second call is dropped, not queued: only the first caller hears of the
  // answer.
  if (isIn(*claimsUnderWay, message)) return;
  claimsUnderWay->push_back(message);
  // Read before sending, since noteAnswer takes the claim off that list before receive needs to
  // know.
  const bool isRepeated = isIn(*unansweredClaims, message);
  Gateway::sendMessage(
      message, [=](const Gateway::Error* error, const Gateway::Message* answer, const Gateway::Message&) {
        const auto* reply = dynamic_cast<const messages::ClaimPrizeReply*>(answer);
        forget(*claimsUnderWay, message);
        noteAnswer(message, error);
        // Gets null when no claim reply came. It runs before the inventory and the unclaimed list
        // change, so a handler still sees the old state there.
        if (done) done(reply);
        if (!reply) return;
        receive(*reply, isRepeated);
        forget(PlayerState::the().unclaimedPrizes, message);
        if (reason == ClaimPrize::ACHIEVEMENT) GameNews::achievementClaimed.tell();
        tell(PlayerItemsEvent::RewardClaimedEvent, {{"ID", id}, {"Reason", reason}});
      });
}

void PlayerItems::claimRatePrize(const ClaimHandler& done) {
  // Without such a prize nothing is sent and `done` is not called.
  if (const ClaimPrize* const prize = firstUnclaimed(ClaimPrize::RATE_GAME)) {
    claimPrize(ClaimPrize::RATE_GAME, prize->id(), done);
  }
}

bool PlayerItems::hasUnclaimedRatePrize() {
  return firstUnclaimed(ClaimPrize::RATE_GAME) != nullptr;
}

const ClaimPrize* PlayerItems::getUnclaimedTournamentPrize() {
  return firstUnclaimed(ClaimPrize::TOURNAMENT);
}
