/*
 * Asks the friend's data for a framed picture in `setUp` and, when it comes, shows it as a texture
 * in place of any earlier one.
 */
#include "game/screens/map/FriendOnMap.h"

#include <utility>

#include "game/services/friends/FriendData.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"

FriendOnMap::FriendOnMap(std::shared_ptr<FriendData> friendData, double size)
    : _friend(std::move(friendData)), _size(size) {}

void FriendOnMap::setUp() {
  name = _friend->Name;
  // The handler is weak, so a pending request does not keep this element alive.
  _friend->getFramedProfilePic(_size, FriendData::PictureHandler(bind(&FriendOnMap::onPicture)).weak());
}

void FriendOnMap::onPicture(const std::shared_ptr<DisplayObject>& picture) {
  if (!picture) return;
  removeChildren();
  addChild(make<VortImage>(VortUtils::displayObjectToTexture(picture)));
}
