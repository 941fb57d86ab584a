#pragma once

#include <memory>
#include <string>

#include "platform/core/Callback.h"

class Bitmap;
class DisplayObject;

// One player as the friend features see him. So far only the player himself has such a record.
class FriendData {
 public:
  std::string RaveID, FBUID, Name, ProfilePictureURL;
  std::shared_ptr<Bitmap> ProfileBitmap;  // none until it is loaded

  void setProfilePic(const std::string& url) { ProfilePictureURL = url; }
  bool hasProfilePic() const { return false; }
  // A node that shows the picture at that size, once it has come.
  std::shared_ptr<DisplayObject> getProfilePic(double size) const;
  void getFramedProfilePic(int /*size*/, const Callback<const std::shared_ptr<DisplayObject>&>& /*onPic*/) {}
};
