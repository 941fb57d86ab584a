#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "platform/data/Files.h"

// What the player owns and has reached: coins, tees, lives, items, prizes, and the best result of every hole.
// The game server decides; its view arrives in `updateFromPlayerInfo`. In between the game changes the state
// itself, and what it spends during a hole stays apart until the hole's settlement (`clearEscrow`).
//
// Changes are told as events on the application object, under the names below; see also PlayerItemsEvent.
class PlayerItems {
 public:
  PlayerItems() = delete;

  static constexpr const char* BucksUpdatedEvent = "BucksUpdated";  // coins or tees
  static constexpr const char* LivesUpdatedEvent = "LivesUpdated";
  static constexpr const char* HolesPlayedUpdatedEvent = "HolesPlayed";
  static constexpr const char* UnlocksUpdatedEvent = "UnlocksUpdated";  // courses, and the extra life
  static constexpr const char* SegmentationBundleUpdatedEvent = "SegmentationBundleUpdated";
  static constexpr const char* SegmentationPowerupUpdatedEvent = "SegmentationPowerupUpdated";
  static constexpr const char* AchievementUpdatedEvent = "AchievementUpdated";

  // The state of the player whose store is open.
  static void init();
  static void clear();
  static void refresh();  // asks the server
  // bought: units, by item, that are new in this info.
  static void updateFromPlayerInfo(const messages::PlayerInfo& info, const std::map<int, int>& bought = {});
  // What the player has done and the server hasn't confirmed, for as long as anybody holds it. Whether its
  // counts hold that already nobody knows: what he sees stays between the two.
  struct Deed {
    int lives = 0;  // won back, or spent if below 0
    std::vector<int> itemsUsed;
  };
  static std::shared_ptr<Deed> noteUnconfirmed(Deed deed);

  // The local copy (PlayerSave.cpp). Loading merges into what is there and tells nobody.
  static void save();
  static void load();  // of the open store
  static void load(const Bytes& record);

  // Coins. Spending and earning go into the escrow, which the server has not confirmed yet.
  static int getBucks();  // what the player may spend
  static void setBucks(int bucks);
  static void addBucks(int bucks);
  static void removeBucks(int bucks);
  // The settlement, when a hole starts and when its result has been sent: the escrow is paid, used units are
  // gone, and free units that were not used are lost.
  static void clearEscrow();

  static int getTees();
  static void setTees(int tees);
  static void addTees(int count);
  static void removeTees(int count);

  // Lives. They come back by the wall clock, one a period, up to the cap; gifts may lift them above it.
  static int getLives();
  static void setLives(int lives);
  static void setLivesAtServer(int lives);  // as it counts them
  static int getNumLivesCanEarn();          // the cap
  static int getMaxLives() { return getNumLivesCanEarn(); }
  static bool areLivesFull() { return getLives() >= getNumLivesCanEarn(); }
  static std::optional<double> getTimeNextLife();  // wall clock, ms
  static void setTimeNextLife(std::optional<double> when);
  static void updateLives();
  static void addLives(int count);
  static void removeLives(int count);
  static bool addLifeOnHoleCompletion();  // false: he has no use for it
  // So many are left out of `getLives` until the player has claimed them; 0 ends it, and so does the run's
  // end.
  static void holdBackLives(int count);

  // Turns of the prize wheel.
  static bool hasDailySpin();
  static void setHasDailySpin(bool has);
  static bool hasSpin();
  static int getSpinCount();
  static void setSpinCount(int count);
  static void consumeSpin();

  // Rewards for coming back day by day.
  static std::vector<messages::Prize>& DailyReward;
  static int& DailyRewardConsecutiveTally;
  static int& DailyRewardIndex;  // of today's
  static const messages::Prize* getDailyReward();

  static int& NumGiftRequestsLeft;  // lives that the player may still ask friends for
  // Lives between the player and his friends (PlayerGifts.cpp). A life flows from `player_from` to
  // `player_to`, in a request too. The records are shared and changed in place; their times are of the wall
  // clock, in ms.
  using Gifts = std::vector<std::shared_ptr<messages::Gift>>;
  static constexpr const char* GiftsUpdatedEvent = "GiftsUpdated";      // the server has listed them
  static constexpr const char* GiftOpenAgainEvent = "GiftOpenAgain";    // it has refused what the player did
  static void setGifts(const std::vector<messages::Gift>& fromServer);  // whose times count from now
  static Gifts& getGifts();
  static std::shared_ptr<messages::Gift> getGift(int giftId);  // or none
  // What the player does with a life counts from his tap on: the caller changes its record, or a new one,
  // after `beginGiftChange`, and no list of the server's takes that back, only a refusal.
  static void beginGiftChange(const std::shared_ptr<messages::Gift>& gift);
  static void endGiftChange(const std::shared_ptr<messages::Gift>& gift, bool isRefused);
  // These four leave out gifts whose other party is not registered as a friend.
  static Gifts getGiftsRequestedByMe(bool includeSent = false);
  static Gifts getGiftsRequestedFromMe(bool includeSent = false);
  static Gifts getGiftsSentToMe();
  static Gifts getGiftsSentFromMe();

  // Permanent unlocks, 32 bits: single flags, the last course unlocked, and mulligans.
  static constexpr int UNLOCK_EXTRA_LIFE = 0;
  static void setUnlockBits(std::int32_t bits);
  static void unlock(int bit);
  static bool isUnlocked(int bit);
  static int getNumPermanentMulligans();
  static void addPermanentMulligan();  // 15 at most

  // Items (PlayerInventory.cpp). Bought units stay; free ones last for the hole, and are used first.
  static void addItemToInventory(int itemId, int quantity = 1);
  static void removeItemFromInventory(int itemId, int quantity = 1);
  static void addFreeItemToInventory(int itemId, int quantity = 1);
  static bool useItem(int itemId);
  static int getInventoryItemCount(int itemId);
  static int getInventoryItemPurchasedCount(int itemId);
  static int getInventoryItemFreeCount(int itemId);
  static int getInventoryItemUsedCount(int itemId);
  static std::vector<int> getUsedPurchasedList();  // an id for every bought unit used in this hole

  // Prizes that the server holds for the player (PlayerPrizes.cpp).
  using ClaimHandler = std::function<void(const messages::ClaimPrizeReply* reply)>;  // none after an error
  static void setUnclaimedPrizes(std::vector<messages::ClaimPrize> prizes);
  static const std::vector<messages::ClaimPrize>& getUnclaimedPrizes();
  // A claim that is under way goes on alone: whoever repeats it hears nothing.
  static void claimPrize(messages::ClaimPrize::PrizeReason reason, int id, const ClaimHandler& done = {});
  static void claimRatePrize(const ClaimHandler& done = {});  // without one nothing happens
  static bool hasUnclaimedRatePrize();
  static const messages::ClaimPrize* getUnclaimedTournamentPrize();
  static bool hasUnclaimedTournamentPrize() { return getUnclaimedTournamentPrize() != nullptr; }

  // Which offers the store shows to this player. -1: a single offer; no bundle.
  static void setSegmentData(const messages::SegmentReply& reply);
  static void setPowerupStoreOffers(int tier);
  static int getPowerupStoreOfferTier();
  static std::vector<std::string> getPowerupStoreOffers();  // endings of product names
  static std::vector<std::string> getPowerupStoreOffersByID(int tier);
  static void setBundleOffers(int tier);
  static int getBundleOfferTier();
  static std::string getBundleOfferSku();  // empty: none

  // Results and progress (PlayerProgress.cpp). The best result of every hole; stars never fall.
  using HoleResults = std::map<int, messages::HoleStats>;
  static HoleResults& HolesPlayed;
  static int getHoleScore(int holeId);
  static int getHoleStars(int holeId);
  static int getTotalStars();
  static void setHolesPlayed(const std::vector<messages::HoleStats>& results);
  static void updateHole(int holeId, int score, int stars);
  static void clearHole(int holeId);
  // The furthest hole that the player may play.
  static int getCurrentHoleID();
  static void updateCurrentHoleID();
  static int getCurrentCourseID();
  static int getHighestHoleCompleted();
  static int getLowestIncompleteHole();
  static inline bool UnlockAllHoles = false;  // the developer's switch: every pin is open, no gate holds
  static bool isHoleUnlockedByProgress(int holeId) { return holeId <= getCurrentHoleID(); }
  static bool isHoleLocked(int holeId);  // also for a hole that the map does not know
  static int getLastCourseUnlocked();
  static void unlockCourse(int course);
};
