#pragma once

#include <memory>
#include <string>
#include <vector>

#include "messages/Messages.h"
#include "platform/core/Callback.h"

class Bitmap;
class DisplayObject;
class PlayerAchievement;

// One player as the friend features see him. So far only the player himself has such a record.
class FriendData {
 public:
  using PictureHandler = Callback<const std::shared_ptr<DisplayObject>&>;

  std::string RaveID, FBUID, Name, ProfilePictureURL;
  std::shared_ptr<Bitmap> ProfileBitmap;  // none until it is loaded
  messages::UserID Userid;
  std::vector<std::shared_ptr<PlayerAchievement>> Achievements;

  bool isSelf() const { return true; }
  void setProfilePic(const std::string& url) { ProfilePictureURL = url; }
  bool hasProfilePic() const { return false; }
  // A node that shows the picture at that size, once it has come.
  std::shared_ptr<DisplayObject> getProfilePic(double size) const;
  // The picture in its frame; so far the frame alone. Size 40 is the frame's own.
  void getFramedProfilePic(double size, const PictureHandler& onPicAvailable);
};
