/*
 * Draws the player on the map: the framed profile picture alone while standing, and a smaller one
 * in the cart while moving. updatePic asks for the picture and setPic receives it, perhaps in the
 * middle of a drive, so _isMoving remembers which look to apply.
 */
#include "game/screens/map/PlayerCart.h"

#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/services/friends/FriendsList.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
constexpr double StandingPicSize = 60, RidingPicSize = 40;
}

void PlayerCart::setUp() {
  constexpr double CartY = -28;
  constexpr Point RoofAt{23, -24};
  name = Name;
  interactive = false;
  _cart = addChild(make<VortElementContainer>());
  _cart->name = "cart";
  const auto body = _cart->addImage(Textures::Map->getTexture("cart"))->texture();
  _cart->addImage(Textures::Map->getTexture("cart_shade"), RoofAt.x, RoofAt.y);
  // With the origin in its middle, the cart can be mirrored by a negative scale.
  _cart->setOffsetX(body->Width() / 2);
  _cart->setOffsetY(body->Height() / 2);
  _cart->setY(CartY);
  setScaleX(1);
}

// Either way the seat stays under the picture.
void PlayerCart::setScaleX(double scale) {
  constexpr double FacingLeftX = 35, FacingRightX = 55;
  // Only the cart is turned; the picture would otherwise be mirrored.
  _cart->setScaleX(scale);
  _cart->setX(scale > 0 ? FacingLeftX : FacingRightX);
}

void PlayerCart::updatePic() {
  const auto player = FriendsList::getSelfData();
  // While no picture has come, the same address is asked for again.
  if (_pic && player->ProfilePictureURL == _picURL) return;
  _picURL = player->ProfilePictureURL;
  player->getFramedProfilePic(StandingPicSize, FriendData::PictureHandler(bind(&PlayerCart::setPic)).weak());
}

void PlayerCart::setPic(const std::shared_ptr<DisplayObject>& picture) {
  constexpr Point At{25, -74};
  if (!picture) return;
  removeChild(_pic);
  _pic = addImage(VortUtils::displayObjectToTexture(picture), At.x, At.y);
  // Behind the cart, so that the player sits in it.
  setChildIndex(_pic.get(), 0);
  // A new image comes at full size and must be fitted to the present state.
  showMotion(_isMoving);
}

void PlayerCart::startMove() {
  SoundEffects::play(SoundEffects::GolfCartMoveOnMap);
  showMotion(true);
}

void PlayerCart::endMove() {
  showMotion(false);
}

void PlayerCart::showMotion(bool isMoving) {
  _isMoving = isMoving;
  // Without a picture the cart stays visible even when standing, so that something marks the
  // player's place.
  if (!_pic) return;
  // 40 / 60 shrinks the picture to two thirds for the ride.
  const double scale = isMoving ? RidingPicSize / StandingPicSize : 1;
  _pic->setScaleX(scale);
  _pic->setScaleY(scale);
  _cart->visible = isMoving;
}
