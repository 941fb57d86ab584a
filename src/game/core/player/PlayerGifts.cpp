// The player's list of gifts and requests.

#include <algorithm>

#include "game/core/player/OfPlayer.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerState.h"
#include "game/core/shell/GameLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

using messages::Gift;

// The side on which the player stands: with `ToPlayer` he is `player_to`, also while the life is
// still a request.
enum class Flow { ToPlayer, FromPlayer };

// Keeps the gifts in a wanted state that have the player on the chosen side and a friend on the
// other. Without a login there is no id to compare, so the result is empty.
PlayerItems::Gifts giftsOfPlayer(Flow flow, bool requested, bool sent) {
  const std::string playerId = GameLinks::the().login().socialId;
  PlayerItems::Gifts found;
  if (playerId.empty()) return found;
  for (const auto& gift : PlayerItems::getGifts()) {
    const bool isInState =
        (requested && gift->state() == Gift::REQUESTED) || (sent && gift->state() == Gift::SENT);
    if (!gift->has_state() || !isInState) continue;
    const messages::UserID& own = flow == Flow::ToPlayer ? gift->player_to() : gift->player_from();
    const messages::UserID& other = flow == Flow::ToPlayer ? gift->player_from() : gift->player_to();
    if (own.user_id() == playerId && GameLinks::the().isFriend(other)) found.push_back(gift);
  }
  return found;
}

// What the player has done with a life, while the server's answer is awaited.
struct GiftChange {
  std::shared_ptr<Gift> gift;
  // The contents before the tap, which a refusal writes back.
  Gift before;
  // The list did not hold the record before, so a refusal takes it out again.
  bool isNew;
};
OfPlayer<std::vector<GiftChange>> giftChanges;

// Turns spans counted from now into wall clock times; an expiry of 0 becomes a year. A second run
// on the same record would add the present time twice, so it must follow a fresh copy.
void makeTimesAbsolute(Gift& gift, double nowMs) {
  constexpr double YearMs = 365 * 86400000.0;
  gift.set_expires_in(nowMs + (gift.expires_in() != 0 ? gift.expires_in() : YearMs));
  gift.set_time_requested(gift.has_time_requested() ? nowMs + gift.time_requested() : 0);
  gift.set_time_last_change(gift.has_time_last_change() ? nowMs + gift.time_last_change() : 0);
}

// `giftsOfPlayer` leaves out strangers, so both parties are made friends here, or their gifts
// would not show.
void registerParties(const Gift& gift) {
  if (gift.player_to().user_id_type() != messages::UserID::RAVEID) return;
  for (const messages::UserID* party : {&gift.player_to(), &gift.player_from()}) {
    if (!GameLinks::the().isFriend(*party)) GameLinks::the().addFriend(party->user_id());
  }
}

}  // namespace

// A life that was known keeps its record, for whoever shows it.
void PlayerItems::setGifts(const std::vector<Gift>& fromServer) {
  const double nowMs = Platform::the().clock->wallClockMs();
  Gifts gifts;
  for (const Gift& gift : fromServer) {
    const auto known = getGift(gift.gift_id());
    // If the server lists an id twice, the second entry gets a record of its own instead of
    // overwriting the first.
    const bool isKept = known && std::ranges::count(gifts, known) == 0;
    const auto& record = gifts.emplace_back(isKept ? known : std::make_shared<Gift>());
    registerParties(gift);
    // Records are compared by pointer: one with a change under way keeps what the caller has
    // written into it.
    if (std::ranges::count(*giftChanges, record, &GiftChange::gift) > 0) continue;
    *record = gift;
    makeTimesAbsolute(*record, nowMs);
  }
  // The server may not list a gift that the player has just made, so it is put back before the
  // list is replaced.
  for (const GiftChange& change : *giftChanges) {
    if (std::ranges::count(gifts, change.gift) == 0) gifts.push_back(change.gift);
  }
  getGifts() = std::move(gifts);
  Event updated(GiftsUpdatedEvent);
  KestrinTarvo::dispatch(updated);
}

void PlayerItems::beginGiftChange(const std::shared_ptr<Gift>& gift) {
  // Asked before the record is added, as afterwards it would be found.
  const bool isNew = std::ranges::count(getGifts(), gift) == 0;
  giftChanges->push_back({gift, *gift, isNew});
  if (isNew) getGifts().push_back(gift);
}

// A refusal restores the contents in place, so whoever holds the pointer sees the former state
// again.
void PlayerItems::endGiftChange(const std::shared_ptr<Gift>& gift, bool isRefused) {
  const auto change = std::ranges::find(*giftChanges, gift, &GiftChange::gift);
  if (change == giftChanges->end()) return;  // of a player who has left
  // Copied first, because erasing invalidates the iterator.
  const GiftChange ended = *change;
  giftChanges->erase(change);
  if (!isRefused) return;
  *gift = ended.before;
  if (ended.isNew) std::erase(getGifts(), gift);
  Event openAgain(GiftOpenAgainEvent);
  KestrinTarvo::dispatch(openAgain);
}

PlayerItems::Gifts& PlayerItems::getGifts() {
  return PlayerState::the().gifts;
}

std::shared_ptr<Gift> PlayerItems::getGift(int giftId) {
  const auto found = std::ranges::find(getGifts(), giftId, &Gift::gift_id);
  return found == getGifts().end() ? nullptr : *found;
}

PlayerItems::Gifts PlayerItems::getGiftsRequestedByMe(bool includeSent) {
  return giftsOfPlayer(Flow::ToPlayer, true, includeSent);
}

PlayerItems::Gifts PlayerItems::getGiftsRequestedFromMe(bool includeSent) {
  return giftsOfPlayer(Flow::FromPlayer, true, includeSent);
}

PlayerItems::Gifts PlayerItems::getGiftsSentToMe() {
  return giftsOfPlayer(Flow::ToPlayer, false, true);
}

PlayerItems::Gifts PlayerItems::getGiftsSentFromMe() {
  return giftsOfPlayer(Flow::FromPlayer, false, true);
}
