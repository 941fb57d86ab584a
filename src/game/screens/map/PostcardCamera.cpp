/*
 * Moves one camera picture between the holes of the map and lets it take a hole's postcard.
 * takePicture() loads the picture, aim() bounces the camera, and flash() moves it on, shows the
 * postcard and whitens the screen for a moment. Loading and bouncing take time, so the later steps
 * check again where the camera is and whether the card still exists, and onDone is handed along to
 * the end.
 */
#include "game/screens/map/PostcardCamera.h"

#include <utility>

#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/ScreenCover.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapStrip.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

PostcardCamera::PostcardCamera(std::shared_ptr<MapStrip> strip)
    : _strip(std::move(strip)), _camera(make<VortImage>(Textures::Map->getTexture("camera_mc"))) {
  _camera->name = "camera";
  _camera->interactive = false;
  _camera->center();
}

void PostcardCamera::addToHole(int holeId, bool onTop) {
  constexpr Point FromPin{51, -86};  // clear of the pin's number, where the course knows no better place
  const auto pin = _strip->pinOf(holeId);
  if (!pin) return;
  // The course's own place wins, else 51 to the right of the pin and 86 above it.
  const Point place = pin->holeData()->gagCamera.value_or(Point{pin->x() + FromPin.x, pin->y() + FromPin.y});
  _camera->setX(place.x);
  _camera->setY(place.y);
  _holeId = holeId;
  _strip->mapOf(holeId)->addCameraToMap(_camera, onTop);
}

void PostcardCamera::moveToNextPostcard() {
  _camera->removeFromParent();
  for (const auto& course : MapCourses::getSortedCourses()) {
    for (const auto& hole : course->holes()) {
      // Courses and holes are taken in order, and the first postcard hole without a star gets the
      // camera.
      if (hole->hasGag() && PlayerItems::getHoleStars(hole->id) == 0) return addToHole(hole->id, false);
    }
  }
}

void PostcardCamera::takePicture(int holeId, const Callback<>& onDone) {
  const auto postCard = PostCard::ofHole(holeId);
  if (holeId != _holeId || !postCard) {
    moveToNextPostcard();  // it may still wait at a hole that was won and left for the map
    return onDone();
  }
  // Puts the camera above the cart before the wait for the picture.
  addToHole(holeId, true);
  postCard->load([camera = self(this), holeId, onDone](const PostCard::Picture& picture) {
    camera->aim(holeId, picture, onDone);
  });
}

void PostcardCamera::aim(int holeId, const PostCard::Picture& picture, const Callback<>& onDone) {
  constexpr double Scale = 1.5, Seconds = 0.4;
  const auto click = [camera = self(this), holeId, picture, onDone] {
    camera->flash(holeId, picture, onDone);
  };
  // No bounce without a picture, or when the camera has left the map or the hole during loading.
  if (!picture || !_camera->parent() || _holeId != holeId) return click();
  GenericEaser::scaleBounce(_camera, Scale, Seconds, click);
}

// The thumbnail is earned also when the picture has not come, or the map has gone meanwhile.
void PostcardCamera::flash(int holeId, const PostCard::Picture& picture, const Callback<>& onDone) {
  constexpr double WhiteSeconds = 0.1, FadeSeconds = 0.3;
  moveToNextPostcard();
  const auto postCard = PostCard::ofHole(holeId);
  if (!postCard) return onDone();
  postCard->update();
  postCard->show(picture, false, onDone);
  // show() refused the picture and has already called onDone, so there is nothing to flash over.
  if (PostCard::shown() != postCard) return;
  const auto white = postCard->stage()->getLayer(VortStage::LAYER_TOP)->addChild(makeScreenCover(0xFFFFFF));
  TimeMan::callAfter([white] { GenericEaser::fadeOut(white, FadeSeconds, nullptr, true); }, WhiteSeconds);
}
