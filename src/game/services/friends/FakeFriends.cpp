/*
 * Builds FriendData records from a small table: each row becomes a RaveUser description, the
 * record is made from it, and invented results then go through updateProgress as if the server had
 * told them.
 */
#include "game/services/friends/FakeFriends.h"

#include "game/services/friends/FriendData.h"

namespace {

struct FakeFriend {
  const char* name;
  const char* picture;  // and, after a "!", his id
  int holesWon, baseScore, hoursAway;
};

constexpr FakeFriend TheFakeFriends[] = {
    {"Gutsy Bramwick", "Bramwick", 15, 20000, 24},
    {"Zephrine Gale", "Zephrine", 103, 30000, 50},
    {"Pobbin", "Pobbin", 100, 10000, 12},
};

messages::PlayerProgress progressOf(const FakeFriend& fake) {
  constexpr int ScorePerHole = 100, Stars = 3;
  constexpr double HourMs = 3600000;
  messages::PlayerProgress progress;
  progress.set_time_since_played(fake.hoursAway * HourMs);
  for (int hole = 1; hole <= fake.holesWon; ++hole) {
    messages::HoleStats& result = *progress.add_holes_played();
    result.set_hole_id(hole);
    // Later holes score a little more: with a base of 20000, hole 1 gets 20100 and hole 15 gets
    // 21500.
    result.set_score(fake.baseScore + ScorePerHole * hole);
    result.set_stars(Stars);
  }
  return progress;
}

}  // namespace

std::vector<std::shared_ptr<FriendData>> makeFakeFriends(bool onFacebook) {
  std::vector<std::shared_ptr<FriendData>> friends;
  for (const FakeFriend& fake : TheFakeFriends) {
    // The "!" before the id makes the record count as made up, so its picture is looked up by
    // name.
    RaveUser description;
    (onFacebook ? description.facebookId : description.raveId) = std::string("!") + fake.picture;
    // Without the suffix FriendsList would merge the contact with the game friend of the same
    // name.
    description.displayName = std::string(fake.name) + (onFacebook ? " (FB)" : "");
    description.pictureURL = fake.picture;
    friends.emplace_back(make<FriendData>(description))->updateProgress(progressOf(fake));
  }
  return friends;
}
