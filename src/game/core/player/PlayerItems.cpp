/*
 * Keeps the player's coins, tees, lives, spins, rewards, unlocks and store tiers in a single
 * `PlayerState`, and merges the server's view into it. Setters change that state and many of them
 * dispatch an event. What the player has done without confirmation is held as weak notes, and for
 * lives and bought items these widen the range in which the shown count may differ from the
 * server's. `init` clears before it loads, and lives that have come due are credited by
 * `updateLives`, which runs before lives are added or removed.
 */
#include "game/core/player/PlayerItems.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <limits>
#include <map>
#include <utility>

#include "framework/Console.h"
#include "game/core/player/PlayerItemsEvent.h"
#include "game/core/player/PlayerState.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/OfflineGames.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/GameNews.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

constexpr std::uint32_t MulliganShift = 28;
// The count fills the top four bits; one more would carry out of the word and leave 0.
constexpr std::uint32_t MaxMulligans = 15;

// Whatever the settings say.
int livesCap() {
  constexpr int MostLives = 999;
  // At least one life, or the player could earn none.
  return std::clamp(GameSettings::MaxLivesGenerated, 1, MostLives);
}
double lifePeriodMs() {
  constexpr double ShortestMs = 1000;
  // With a period of zero the lives would fill up almost at once.
  return std::max<double>(GameSettings::TimeToRegenerateLife, ShortestMs);
}

PlayerState& state() {
  return PlayerState::the();
}

void tell(const char* event) {
  Event plain(event);
  KestrinTarvo::dispatch(plain);
}

// Converting a double outside the range of int is undefined, so sums are made in double and
// clamped here; NaN gives 0.
int toInt(double number) {
  if (std::isnan(number)) return 0;
  return static_cast<int>(
      std::clamp<double>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

double nowMs() {
  return Platform::the().clock->wallClockMs();
}

struct Unconfirmed {
  int livesSpent = 0, livesWon = 0;
  std::vector<int> itemsUsed;
};

// Adds up the notes that somebody still holds and drops the expired ones in the same pass. A deed
// with -1 lives counts as one spent, one with 2 as two won.
Unconfirmed allUnconfirmed() {
  Unconfirmed all;
  std::erase_if(state().unconfirmed, [&](const auto& weak) {
    const auto deed = weak.lock();
    if (!deed) return true;
    (deed->lives < 0 ? all.livesSpent : all.livesWon) += std::abs(deed->lives);
    std::ranges::copy(deed->itemsUsed, std::back_inserter(all.itemsUsed));
    return false;
  });
  return all;
}

}  // namespace

// Built on first use, so the references below can bind to its members during static
// initialization. They stay valid because `clear` assigns to this object and does not replace it.
PlayerState& PlayerState::the() {
  static PlayerState state;
  return state;
}

std::vector<messages::Prize>& PlayerItems::DailyReward = PlayerState::the().dailyReward;
int& PlayerItems::DailyRewardConsecutiveTally = PlayerState::the().dailyRewardTally;
int& PlayerItems::DailyRewardIndex = PlayerState::the().dailyRewardIndex;
int& PlayerItems::NumGiftRequestsLeft = PlayerState::the().giftRequestsLeft;
PlayerItems::HoleResults& PlayerItems::HolesPlayed = PlayerState::the().holesPlayed;

void PlayerItems::init() {
  // Loading merges into what is there, so the former state must go first. Notes go with it, which
  // is why unconfirmed games are recalled last.
  clear();
  load();
  OfflineGames::recallUnconfirmed();
}

void PlayerItems::clear() {
  state() = PlayerState();
  // A player without a stored record starts with full lives.
  state().lives = livesCap();
  setBundleOffers(-1);
  setPowerupStoreOffers(-1);
  updateCurrentHoleID();
}

void PlayerItems::refresh() {
  Gateway::sendMessage(messages::GetPlayerInfo(),
                       [](const Gateway::Error*, const Gateway::Message* reply, const Gateway::Message&) {
                         // An error or another kind of reply gives null here and leaves the state
                         // as it is.
                         const auto* answer = dynamic_cast<const messages::GetPlayerInfoReply*>(reply);
                         if (answer) updateFromPlayerInfo(answer->player_info());
                       });
}

// The state keeps a weak pointer, so the caller must hold the result until the server has
// answered; letting go of it ends the note.
std::shared_ptr<PlayerItems::Deed> PlayerItems::noteUnconfirmed(Deed deed) {
  const auto noted = std::make_shared<Deed>(std::move(deed));
  state().unconfirmed.push_back(noted);
  return noted;
}

void PlayerItems::updateFromPlayerInfo(const messages::PlayerInfo& info, const std::map<int, int>& bought) {
  const Unconfirmed unconfirmed = allUnconfirmed();
  setTees(info.tees());
  setBucks(toInt(info.coins()));
  setSpinCount(info.spins());
  setLivesAtServer(info.lives());
  const double untilNextLifeMs = info.timedelta_to_next_life();
  // The server sends a span, which is stored as a moment; 0 or less means that no life is awaited.
  setTimeNextLife(untilNextLifeMs > 0 ? std::optional(nowMs() + untilNextLifeMs) : std::nullopt);

  DailyReward.assign(info.daily_rewards().begin(), info.daily_rewards().end());
  if (!DailyReward.empty()) DailyRewardConsecutiveTally = info.daily_reward_tally();
  DailyRewardIndex = DailyReward.empty() ? 0 : info.daily_reward_index();
  GameNews::dailyReward.tell(!DailyReward.empty() && info.daily_reward_available());

  setUnlockBits(info.unlock_bits());
  setHasDailySpin(info.has_daily_spin());
  NumGiftRequestsLeft = info.num_gift_requests();

  std::map<int, int> shown = bought;
  // Sets the bought counts to 0 while remembering them, so an item that the server does not list
  // ends with none.
  for (auto& [id, stock] : state().inventory) shown[id] += std::exchange(stock.purchased, 0);
  for (const messages::InventoryItem& item : info.inventory()) {
    const int used = static_cast<int>(std::ranges::count(unconfirmed.itemsUsed, item.item_id()));
    // The server's count may or may not include the unconfirmed uses. With 5 there and 2 used, a
    // shown 3 stays, 6 falls to 5 and 1 rises to 3.
    const int quantity =
        std::max(0, std::clamp(shown[item.item_id()], item.quantity() - used, item.quantity()));
    state().inventory[item.item_id()].purchased = quantity;
    ValueMap data;
    data["ID"] = item.item_id();
    data["Quantity"] = quantity;
    PlayerItemsEvent event(PlayerItemsEvent::ItemUpdateEvent, std::move(data));
    KestrinTarvo::dispatch(event);
  }
  save();
}

int PlayerItems::getBucks() {
  // The escrow may be negative, and so may the sum; `clearEscrow` cuts it off at 0.
  return toInt(static_cast<double>(state().bucks) + state().escrow);
}

void PlayerItems::setBucks(int bucks) {
  bucks = std::max(0, bucks);
  if (bucks == state().bucks) return;
  state().bucks = bucks;
  tell(BucksUpdatedEvent);
}

void PlayerItems::addBucks(int bucks) {
  if (bucks <= 0) return;
  state().escrow = toInt(static_cast<double>(state().escrow) + bucks);
  tell(BucksUpdatedEvent);
}

void PlayerItems::removeBucks(int bucks) {
  if (bucks <= 0) return;
  // The balance is not checked here: spending just lowers the escrow.
  state().escrow = toInt(static_cast<double>(state().escrow) - bucks);
  tell(BucksUpdatedEvent);
}

int PlayerItems::getTees() {
  return state().tees;
}

void PlayerItems::setTees(int tees) {
  tees = std::max(0, tees);
  if (tees == state().tees) return;
  state().tees = tees;
  tell(BucksUpdatedEvent);
}

void PlayerItems::addTees(int count) {
  if (count <= 0) return;
  // Tees have no escrow and change at once; they share the event of the coins.
  state().tees = toInt(static_cast<double>(state().tees) + count);
  tell(BucksUpdatedEvent);
}

void PlayerItems::removeTees(int count) {
  if (count <= 0) return;
  state().tees = std::max(0, state().tees - count);
  tell(BucksUpdatedEvent);
}

int PlayerItems::getLives() {
  // Lives held back are hidden here but still count in `updateLives`, so they can stop the
  // regeneration.
  return std::max(0, state().lives - state().livesHeldBack);
}

void PlayerItems::holdBackLives(int count) {
  state().livesHeldBack = std::max(0, count);
  tell(LivesUpdatedEvent);
}

void PlayerItems::setLives(int lives) {
  state().lives = std::max(0, lives);
  tell(LivesUpdatedEvent);
}

void PlayerItems::setLivesAtServer(int lives) {
  const Unconfirmed unconfirmed = allUnconfirmed();
  // With 5 at the server and one spent but unconfirmed, a shown 4 stays. Once the server says 4 it
  // stays too, even while the note is held.
  setLives(std::clamp(state().lives, lives - unconfirmed.livesSpent, lives + unconfirmed.livesWon));
}

int PlayerItems::getNumLivesCanEarn() {
  return livesCap() + (isUnlocked(UNLOCK_EXTRA_LIFE) ? 1 : 0);
}

std::optional<double> PlayerItems::getTimeNextLife() {
  return state().nextLifeMs;
}
void PlayerItems::setTimeNextLife(std::optional<double> when) {
  state().nextLifeMs = when;
}

void PlayerItems::updateLives() {
  const int cap = getNumLivesCanEarn();
  std::optional<double>& next = state().nextLifeMs;
  if (state().lives >= cap) next.reset();
  const double now = nowMs();
  // A wait begins if none is running, or begins anew if the stored one exceeds a period, which a
  // clock set back can cause.
  if (state().lives < cap && !(next && *next <= now + lifePeriodMs())) {
    if (next)
      Console::warning("The next life was due later than one period from now: the clock has gone back");
    next = now + lifePeriodMs();
    save();  // or every start would begin the wait anew
  }
  // Catches up on periods missed. With a cap of 5, 2 lives, a period of 10 minutes and a life due
  // 25 minutes ago, three rounds give 5 lives and end the wait.
  while (next && now > *next) {
    ++state().lives;
    if (state().lives < cap) {
      *next += lifePeriodMs();
    } else {
      next.reset();
    }
  }
}

void PlayerItems::addLives(int count) {
  // Due lives are credited first, while the old count still decides whether the wait goes on.
  updateLives();
  if (count > 0) setLives(toInt(static_cast<double>(state().lives) + count));
  if (state().lives >= getNumLivesCanEarn()) state().nextLifeMs.reset();
  save();
}

void PlayerItems::removeLives(int count) {
  updateLives();
  if (count <= 0) return;
  setLives(state().lives - count);
  // A wait that is running goes on, so spending a second life does not delay the next one. From 6
  // lives with a cap of 5, spending one starts none.
  if (!state().nextLifeMs && state().lives < getNumLivesCanEarn()) {
    state().nextLifeMs = nowMs() + lifePeriodMs();
  }
  save();
}

// A won hole gives its life back, unless one has come back by itself just now and filled the player up.
bool PlayerItems::addLifeOnHoleCompletion() {
  const int before = state().lives;
  updateLives();
  // From 4 of 5, a life just come due fills him up and the result is false. If he was full
  // already, he goes to 6.
  if (state().lives > before && state().lives >= getNumLivesCanEarn()) return false;
  state().lives = toInt(state().lives + 1.0);
  return true;
}

bool PlayerItems::hasDailySpin() {
  return GameSettings::SpinEnabled && state().hasDailySpin;
}
void PlayerItems::setHasDailySpin(bool has) {
  state().hasDailySpin = has;
}
bool PlayerItems::hasSpin() {
  return getSpinCount() > 0;
}
int PlayerItems::getSpinCount() {
  // Switching spins off hides the stored count without losing it.
  return GameSettings::SpinEnabled ? state().spins : 0;
}
void PlayerItems::setSpinCount(int count) {
  state().spins = count;
}

// One turn takes both, the spin and the day's free one.
void PlayerItems::consumeSpin() {
  if (state().spins > 0) --state().spins;
  state().hasDailySpin = false;
}

const messages::Prize* PlayerItems::getDailyReward() {
  const auto index = static_cast<std::size_t>(DailyRewardIndex);
  // The sign is tested too, because a negative index would turn into a huge unsigned one.
  return DailyRewardIndex >= 0 && index < DailyReward.size() ? &DailyReward[index] : nullptr;
}

void PlayerItems::setUnlockBits(std::int32_t bits) {
  const auto before = std::exchange(state().unlockBits, static_cast<std::uint32_t>(bits));
  // Before the event, so that its listeners find the current hole up to date.
  updateCurrentHoleID();
  if (state().unlockBits != before) tell(UnlocksUpdatedEvent);
}

void PlayerItems::unlock(int bit) {
  // Sets the flag alone: no event is told and the current hole is not worked out again.
  state().unlockBits |= 1u << bit;
}
bool PlayerItems::isUnlocked(int bit) {
  return (state().unlockBits >> bit & 1u) != 0;
}
int PlayerItems::getNumPermanentMulligans() {
  // The bits are unsigned, so the shift brings in zeros: 0x30000001 gives 3.
  return static_cast<int>(state().unlockBits >> MulliganShift);
}

void PlayerItems::addPermanentMulligan() {
  if (state().unlockBits >> MulliganShift < MaxMulligans) state().unlockBits += 1u << MulliganShift;
}

void PlayerItems::setSegmentData(const messages::SegmentReply& reply) {
  setPowerupStoreOffers(reply.store());
  setBundleOffers(reply.bundle());
}

void PlayerItems::setPowerupStoreOffers(int tier) {
  state().storeTier = tier;
  tell(SegmentationPowerupUpdatedEvent);
}

int PlayerItems::getPowerupStoreOfferTier() {
  return state().storeTier;
}
std::vector<std::string> PlayerItems::getPowerupStoreOffers() {
  return getPowerupStoreOffersByID(state().storeTier);
}

std::vector<std::string> PlayerItems::getPowerupStoreOffersByID(int tier) {
  std::vector<std::string> endings;
  // The first entry with the tier wins; a tier without an entry gives an empty list.
  for (const Value& entry : GameSettings::PowerupStoreTiers) {
    if (entry.map()["tier"].integer(-1) != tier) continue;
    for (const Value& ending : entry.map()["skuAddons"].list()) endings.push_back(ending.text());
    break;
  }
  return endings;
}

void PlayerItems::setBundleOffers(int tier) {
  // The event is told even if the tier stays the same.
  state().bundleTier = tier;
  tell(SegmentationBundleUpdatedEvent);
}

int PlayerItems::getBundleOfferTier() {
  return state().bundleTier;
}

std::string PlayerItems::getBundleOfferSku() {
  for (const Value& entry : GameSettings::SegmentedBundles) {
    if (entry.map()["tier"].integer(-1) == state().bundleTier) return entry.map()["sku"].text();
  }
  return {};
}
