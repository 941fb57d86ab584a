// The picture of a FriendData: its address, its load, and the nodes that show it.

#include <algorithm>
#include <cctype>

#include "framework/res/ResLoader.h"
#include "game/core/settings/FriendsSettings.h"
#include "game/kit/assets/GameAssets.h"
#include "game/services/friends/FriendData.h"
#include "platform/core/Platform.h"
#include "platform/data/ByteArray.h"
#include "platform/data/FormEncoding.h"
#include "platform/data/Md5.h"
#include "platform/display/Picture.h"
#include "platform/display/SymbolLibrary.h"

namespace {

constexpr int LargestPictureSide = 320;  // px: the profile card on the largest display

// The middle of a picture, no larger than any screen shows it.
std::shared_ptr<Bitmap> squareOf(const std::shared_ptr<Bitmap>& picture) {
  // A picture of 960 by 640 has a middle square of 640, drawn at scale 0.5 into 320. There left is
  // 160, so the drawing moves by -80 and 80 px fall off at either side. Smaller pictures are not
  // enlarged, and a square that fits is returned as the same object, which onPictureLoaded relies
  // on.
  const int cutSide = std::min(picture->width(), picture->height());
  const int side = std::min(cutSide, LargestPictureSide);
  if (picture->width() == side && picture->height() == side) return picture;
  const double scale = static_cast<double>(side) / cutSide;
  const int left = (picture->width() - cutSide) / 2, top = (picture->height() - cutSide) / 2;
  const auto square = std::make_shared<Bitmap>(side, side, picture->transparent());
  square->draw(*picture, {scale, 0, 0, scale, -left * scale, -top * scale});
  return square;
}

std::shared_ptr<Bitmap> builtInPicture(const std::string& name) {
  constexpr int Side = 200;  // units, and px
  const std::string symbol = "link_portrait" + name;
  if (!Platform::the().symbols->has(symbol)) return nullptr;
  const auto picture = std::make_shared<Bitmap>(Side, Side);
  picture->draw(*Platform::the().symbols->create(symbol));
  return picture;
}

std::shared_ptr<DisplayObject> nodeOf(const std::shared_ptr<Bitmap>& picture, double size) {
  if (!picture) return nullptr;
  const auto node = make<Picture>(picture);
  node->setScaleX(size / picture->width());
  node->setScaleY(node->scaleX());
  return node;
}

}  // namespace

// The address is completed before it is compared, so an unchanged description keeps the loaded
// picture. Another address drops the bitmap at once.
bool FriendData::takePictureURL(std::string url) {
  const std::string& facebook = GameSettings::FacebookPictureURL;
  if (url == "null") url.clear();
  if (!facebook.empty()) {
    // Without an address, a Facebook id of 12 gives the base address, "12/picture", and then
    // "?type=" with the size. An address that has a "?" already is left alone, so one that was
    // stored with its size does not get it twice.
    if (url.empty() && !FBUID.empty()) url = facebook + percentEncode(FBUID) + "/picture";
    const std::string& size =
        isSelf() ? GameSettings::FacebookProfilePicSize : GameSettings::FacebookFriendProfilePicSize;
    if (url.starts_with(facebook) && url.find('?') == url.npos && !size.empty()) url += "?type=" + size;
  }
  if (url == ProfilePictureURL) return false;
  ProfilePictureURL = url;
  ProfileBitmap.reset();
  return true;
}

void FriendData::setProfilePic(const std::string& url) {
  if (takePictureURL(url) && GameSettings::PreloadProfilePic) loadProfilePicture();
}

// An id is outside text, and no part of a path unless it is plain.
std::string FriendData::pictureFileName() const {
  const bool isPlain =
      std::ranges::all_of(RaveID, [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
  // An empty id counts as plain and gives just "profile".
  return "profile" + (isPlain ? RaveID : md5Hex(toBytes(RaveID)));
}

void FriendData::loadProfilePicture() {
  // One load at a time: handlers of later calls wait in _onLoaded for the one under way.
  if (std::exchange(_isLoadingPicture, true)) return;
  if (!ProfilePictureURL.starts_with("http")) {
    // Any other text that is no web address is forgotten, so hasProfilePic turns false and it is
    // not tried again.
    if (!_npc) ProfilePictureURL.clear();
    return onPictureLoaded(ProfilePictureURL, _npc ? builtInPicture(ProfilePictureURL) : nullptr);
  }
  // The handler holds the record, which so outlives the load, and the address asked for, because
  // ProfilePictureURL may change meanwhile.
  ResLoader::getResource(ProfilePictureURL, ResLoader::BITMAP,
                         [record = self(this), url = ProfilePictureURL](const ResLoader::Resource& loaded) {
                           const auto* picture = std::get_if<std::shared_ptr<Bitmap>>(&loaded);
                           record->onPictureLoaded(url, picture ? *picture : nullptr);
                         });
}

void FriendData::onPictureLoaded(const std::string& url, const std::shared_ptr<Bitmap>& picture) {
  if (url != ProfilePictureURL) {  // he has got another picture in the meantime
    // The flag must fall first, or loadProfilePicture would return at once. The waiting handlers
    // stay in _onLoaded for the second load.
    _isLoadingPicture = false;
    return loadProfilePicture();
  }
  const bool isKeptOnDisk = GameSettings::CacheProfilePic && isSelf();
  if (!picture) {
    if (!isKeptOnDisk) return endLoad(nullptr);
    // The player's own picture falls back on the copy on disk. The load stays open until endLoad
    // gets the answer.
    return GameAssets::getBitmapAsset(pictureFileName(), bind(&FriendData::endLoad));
  }
  const auto square = squareOf(picture);
  if (square != picture) ResLoader::cacheResource(url, square);
  if (isKeptOnDisk) GameAssets::cacheAsset(pictureFileName(), *square);
  endLoad(square);
}

void FriendData::endLoad(const std::shared_ptr<Bitmap>& picture) {
  // The state is set before the handlers run, since they read ProfileBitmap. The list is emptied
  // first as well, so that a handler may ask for a picture again.
  _isLoadingPicture = false;
  ProfileBitmap = picture;
  for (const Callback<>& waiting : std::exchange(_onLoaded, {})) waiting();
}

std::shared_ptr<DisplayObject> FriendData::getProfilePic(double size, const PictureHandler& onPicAvailable) {
  const auto placeholder = make<DisplayContainer>();
  if (!ProfileBitmap && hasProfilePic()) loadProfilePicture();
  // A built-in picture has already come within the call above, so the handler gets it before this
  // returns.
  if (ProfileBitmap || !_isLoadingPicture) {
    const auto node = nodeOf(ProfileBitmap, size);
    onPicAvailable(node);
    return node ? node : placeholder;
  }
  // The record owns this callback, so a strong pointer here would make it own itself. The lock
  // needs no test, as the callback runs from endLoad of the same record.
  _onLoaded.emplace_back([weak = std::weak_ptr(self(this)), placeholder, size, done = onPicAvailable.weak()] {
    const auto node = nodeOf(weak.lock()->ProfileBitmap, size);
    if (node) {
      // The caller may have moved the placeholder since, so its place is read only now.
      node->setX(placeholder->x());
      node->setY(placeholder->y());
      if (placeholder->parent()) placeholder->parent()->replaceChild(placeholder.get(), node);
    }
    done(node);
  });
  return placeholder;
}

void FriendData::getFramedProfilePic(double size, const PictureHandler& onPicAvailable) {
  constexpr double FrameSize = 40, PictureSize = 42, PictureInset = 3;
  // Picture and inset are in the frame's own units and scale with it: at size 70 the factor is
  // 1.75 and the picture is 73.5 wide. The placeholder is not used, since the frame is built once
  // the picture is known.
  getProfilePic(PictureSize,
                [size, done = onPicAvailable.weak()](const std::shared_ptr<DisplayObject>& picture) {
                  if (done.expired()) return;
                  const auto frame = Platform::the().symbols->create("link_AvatarOnMap");
                  frame->setScaleX(size / FrameSize);
                  frame->setScaleY(size / FrameSize);
                  if (picture) {
                    picture->setX(PictureInset);
                    picture->setY(PictureInset);
                    frame->addChildAt(picture, 1);
                  }
                  done(frame);
                });
}
