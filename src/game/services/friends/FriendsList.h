#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/player/OfPlayer.h"
#include "game/services/friends/FriendData.h"
#include "messages/Messages.h"
#include "net/NetError.h"
#include "net/social/RaveUser.h"

// The registry of the player's friends: the game friends by social id, the player's own record among them,
// and apart from them his Facebook friends who don't play. It keeps the game friends in the player's store,
// asks the game server for their progress, and sends, asks for and accepts lives.
//
// A device without the social service has three made-up friends. Look-ups answer none for who is unknown;
// callbacks hold their objects weakly.
class FriendsList {
 public:
  using Friend = std::shared_ptr<FriendData>;
  using Friends = std::vector<Friend>;

  FriendsList() = delete;

  static void init();  // the friends that the player's store holds
  static void initFriends(const RaveUsers& friends);
  static bool isInitted();
  // Registers anybody whom the social service knows. Without him the callback is not called.
  static void addFriend(const std::string& socialId, const Callback<const Friend&>& onAdded = nullptr);
  static void refreshFriends(const Callback<>& done = nullptr);  // both lists, from the social service
  static void refreshFacebookFriends(const Callback<>& done = nullptr);
  static void save();  // into the player's store, for its next write

  static int getNumFriends();                          // game friends, without the player
  static Friends getFriends(bool gameFriends = true);  // with the player; false: those only on Facebook
  static Friends getGameFriendsWithProgress();
  static Friend getFriendByRaveID(const std::string& id);
  static Friend getFriendByFBUID(const std::string& id);
  static Friend getFriendByUserID(const messages::UserID& user);
  static Friend getSelfData();  // there always is one
  static bool isSelf(const FriendData& record) { return record.isSelf(); }
  // Those whose name begins so, in any case; without the player.
  static Friends searchFriendsByName(const std::string& pattern, bool gameFriends = false);

  // Where the game friends and the player are, and how they have done. Who has no name is left out.
  static Friends getFriendsByHole(int holeId);
  static Friends getFriendsByCourse(int courseId);
  static Friends getFriendsByScore(int holeId);  // who has won it, the best first
  static Friend getFriendWithHighScore(int holeId);

  static void setProgress(const std::vector<messages::PlayerProgress>& ofFriends);  // and saves
  // An outcome is the error, or none; after an error nothing has changed.
  using Outcome = Callback<const NetError*>;
  // Asks the game server, also for the times at which friends may give and be given a life again.
  static void refreshFriendProgress(const Outcome& done = nullptr);
  static inline OfPlayer<std::optional<double>> TimeLastProgressUpdate;  // wall clock, ms

  // Lives (LifeGifts.cpp).
  using RequestOutcome = Callback<const Friend&, const NetError*>;
  static constexpr const char* Cancelled = "cancel";  // the kind of error when Facebook's request fails
  // gameFriends false: through Facebook first, if the player is connected to it. Answers for each friend.
  static void requestLifeFromFriends(const Friends& friends, bool gameFriends = true,
                                     const RequestOutcome& onAnswer = nullptr);
  static void sendLifeToFriend(const FriendData& receiver, const Outcome& done = nullptr);
  static void sendGift(const messages::UserID& receiver, const std::shared_ptr<messages::Gift>& request,
                       const Outcome& done = nullptr);
  static void acceptGift(const std::shared_ptr<messages::Gift>& gift, const Outcome& done = nullptr);
  static void reportLifeFrom(const messages::UserID& giver, const std::string& eventName);  // to analytics
};
