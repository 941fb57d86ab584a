#include "game/services/friends/FriendData.h"

#include <algorithm>

#include "framework/res/ResLoader.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Picture.h"
#include "platform/display/SymbolLibrary.h"

std::shared_ptr<DisplayObject> FriendData::getProfilePic(double size) const {
  const auto picture = make<Picture>();
  const auto show = [node = std::weak_ptr(picture), size](const ResLoader::Resource& loaded) {
    const auto* bitmap = std::get_if<std::shared_ptr<Bitmap>>(&loaded);
    const auto shown = node.lock();
    if (!bitmap || !shown) return;
    shown->bitmap = *bitmap;
    shown->setScaleX(size / std::min((*bitmap)->width(), (*bitmap)->height()));
    shown->setScaleY(shown->scaleX());
  };
  if (ProfilePictureURL.starts_with("http"))
    ResLoader::getResource(ProfilePictureURL, ResLoader::BITMAP, show);
  return picture;
}

void FriendData::getFramedProfilePic(double size, const PictureHandler& onPicAvailable) {
  constexpr double FrameSize = 40;
  const auto frame = Platform::the().symbols->create("link_AvatarOnMap");
  frame->setScaleX(size / FrameSize);
  frame->setScaleY(size / FrameSize);
  onPicAvailable(frame);
}
