#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class DisplayObject;
class FriendData;
struct RaveUser;

// One line of a tournament's leaderboard. The server names the player by his id alone.
class TopScorePlayer : public Object {
 public:
  TopScorePlayer(std::string userID, int score, int stars)
      : userID(std::move(userID)), score(score), stars(stars) {}

  const std::string userID;
  const int score, stars;
  std::string name;                           // empty: not known
  std::shared_ptr<DisplayObject> profilePic;  // 100 units wide and high; or none

  // Looks name and picture up, among the friends or at the social service. onDone may be called at once, and
  // is never called for a player who has gone.
  void getUser(const Callback<>& onDone);
  std::string shownName() const;  // "ANN B. C."

 private:
  void onUser(const RaveUser* user);
  void describeBy(std::shared_ptr<FriendData> record);
  void onPicture(const std::shared_ptr<DisplayObject>& picture);

  std::shared_ptr<FriendData> _record;
  Callback<> _onDone;
};
