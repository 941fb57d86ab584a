#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "net/social/RaveUser.h"
#include "platform/core/Callback.h"

class Bitmap;
class DisplayObject;
class PlayerAchievement;

// One player as the friend features see him: a friend, a contact on Facebook, a stranger on a leaderboard, or
// the player himself. FriendsList holds the records of friends; a screen makes its own of anybody else:
//
//   make<FriendData>(user)->getFramedProfilePic(70, bind(&Entry::onPicture));
//
// An empty text stands for none. Times are of the wall clock, in ms.
class FriendData : public Object {
 public:
  using PictureHandler = Callback<const std::shared_ptr<DisplayObject>&>;
  using HoleResults = std::map<int, messages::HoleStats>;  // by hole id

  static constexpr int LongestName = 32;  // letters

  // isOwn: the player's record, which it is even while he has no social id.
  explicit FriendData(const RaveUser& description = {}, bool isOwn = false);
  void setUp() override;

  std::string RaveID, FBUID;
  messages::UserID Userid;          // how messages address him
  std::string Name;                 // see `setName`
  std::vector<std::string> Source;  // through which he is known: "facebook", "twitter", "gplus"
  std::optional<double> TimeLastPlayed;
  double TimeCanSendLife = 0, TimeCanRequestLife = 0;  // unless a gift on record says otherwise
  bool HasProgress = false;                            // the server has told it
  std::vector<std::shared_ptr<PlayerAchievement>> Achievements;

  void update(const RaveUser& description);  // he may be sent a life and asked for one again
  void setName(const std::string& name);     // on one line, and cut to LongestName
  bool isSelf() const;
  bool isNPC() const { return _npc; }  // made up by the game, on a device without the social service
  bool matchesUserId(const messages::UserID& user) const;
  std::string sourceList() const;  // "facebook,gplus"
  std::string toString() const { return Name + " " + RaveID; }

  // His picture (FriendPicture.cpp). It is loaded when it is first asked for. Handlers are called once, at
  // once when nothing has to be loaded, and hold their objects weakly.
  std::string ProfilePictureURL;          // of a made-up friend: the name of a built-in picture
  std::shared_ptr<Bitmap> ProfileBitmap;  // square; none until it is loaded
  void setProfilePic(const std::string& url);
  bool hasProfilePic() const { return !ProfilePictureURL.empty(); }
  void loadProfilePicture();
  // The picture at that size, or a placeholder that it replaces when it has come. The handler gets the
  // picture, or none.
  std::shared_ptr<DisplayObject> getProfilePic(double size, const PictureHandler& onPicAvailable = nullptr);
  // The picture in its frame, or the bare frame. Size 40 is the frame's own.
  void getFramedProfilePic(double size, const PictureHandler& onPicAvailable);

  // His results. Those of the player's own record are PlayerItems'.
  const HoleResults& HolesPlayed() const;
  void setHolesPlayed(const std::vector<messages::HoleStats>& results);  // other holes stay
  const messages::HoleStats& getHoleStats(int holeId) const;             // all 0 without a result
  int getHoleScore(int holeId) const { return getHoleStats(holeId).score(); }
  int getTotalStars() const;
  int getCurrentHole() const;
  void updateProgress(const messages::PlayerProgress& progress);

  // Lives: one a day may be sent to him, and one asked of him.
  std::shared_ptr<messages::Gift> getPendingLifeSent() const;     // that he has not accepted; or none
  std::shared_ptr<messages::Gift> getPendingLifeRequest() const;  // that he has not answered; or none
  bool hasRequestedLifeFrom() const { return getPendingLifeRequest() != nullptr; }
  bool canSendLife() const;
  bool canRequestLifeFrom() const;

 private:
  void describe(const RaveUser& description);
  bool takePictureURL(std::string url);  // true: it is another one
  void onPictureLoaded(const std::string& url, const std::shared_ptr<Bitmap>& picture);
  void endLoad(const std::shared_ptr<Bitmap>& picture);
  std::string pictureFileName() const;

  bool _own;
  bool _npc = false;
  HoleResults _holesPlayed;
  bool _isLoadingPicture = false;
  std::vector<Callback<>> _onLoaded;
};
