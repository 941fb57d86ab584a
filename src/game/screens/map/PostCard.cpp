/*
 * Turns a thumbnail on the map into a full-size picture and back. A tap goes through load() to
 * show(), which lays a cover and the picture in the stage's top layer; zoomIn() and settle() bring
 * the picture to the middle, and close() sends it back to the thumbnail, where removeImage() ends
 * the round. _cover is set from show() until close() begins, _image until the way back is over,
 * and the guards in show() and close() read these two.
 */
#include "game/screens/map/PostCard.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/GameAssets.h"
#include "game/kit/loading/RefreshingData.h"
#include "game/kit/ui/ScreenCover.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double ThumbScale = 0.15, ThumbTurn = 20;  // of the picture, as it lies over its thumbnail
constexpr double ShownTurn = -6, CoverDarkness = 0.5;
constexpr Point ShownAt{AppBase::ScreenWidth / 2.0 + 25, AppBase::ScreenHeight / 2.0};

// Weak, so the list keeps no card alive; an expired entry reads as none in ofHole().
std::map<int, std::weak_ptr<PostCard>> postCards;  // by hole

}  // namespace

PostCard::PostCard(VortTextureAtlas& mapAtlas, std::shared_ptr<HoleDescriptor> hole)
    : _hole(std::move(hole)), _thumbTexture(mapAtlas.getTexture(_hole->gagThumbTexture)) {}

void PostCard::setUp() {
  name = "postcard" + std::to_string(holeId());
  postCards[holeId()] = self(this);
  addEventListener("mouseDown", bind(&PostCard::onPress));
  addEventListener("mouseUp", bind(&PostCard::onRelease));
}

void PostCard::cleanup() {
  // A newer card for the same hole may have taken over the entry, which must then stay.
  if (ofHole(holeId()).get() == this) postCards.erase(holeId());
  // Goes before close(): off the stage, the picture is removed at once instead of flying back.
  removeFromParent();
  close();
}

std::shared_ptr<PostCard> PostCard::ofHole(int holeId) {
  const auto found = postCards.find(holeId);
  return found != postCards.end() ? found->second.lock() : nullptr;
}

std::shared_ptr<PostCard> PostCard::shown() {
  return OpenStack::find<PostCard>();
}

int PostCard::holeId() const {
  return _hole->id;
}

// The thumbnail.

void PostCard::update() {
  constexpr double FadeSeconds = 0.3;
  if (!_thumbTexture) return;
  if (PlayerItems::getHoleStars(holeId()) == 0) return removeChild(std::exchange(_thumbnail, nullptr));
  // A thumbnail already in view is left alone, so repeated calls don't fade it in again.
  if (_thumbnail && visible) return;
  if (!_thumbnail) _thumbnail = addChild(make<VortImage>(_thumbTexture));
  visible = true;
  GenericEaser::fadeIn(_thumbnail, FadeSeconds);
}

void PostCard::onPress(PointerEvent& event) {
  _pressYPx = event.stageY;
}

void PostCard::onRelease(PointerEvent& event) {
  constexpr double DragPx = 10;
  // Taking the press out makes a release without one do nothing. The distance is vertical: from
  // 200 to 209 is a tap, to 210 a drag.
  const auto pressY = std::exchange(_pressYPx, std::nullopt);
  if (!pressY || std::abs(event.stageY - *pressY) >= DragPx) return;
  // Blocks a second tap while the picture loads. onLoadedForTap() lifts this if show() refused,
  // else removeImage() does.
  interactive = false;
  load(bind(&PostCard::onLoadedForTap));
}

void PostCard::onLoadedForTap(Picture picture) {
  show(picture);
  interactive = !_image;
}

// The picture.

void PostCard::preload() {
  if (!GameAssets::isCached(_hole->gagImage)) GameAssets::loadImage(_hole->gagImage);
}

void PostCard::load(const Callback<Picture>& onLoaded) {
  const bool takesTime = !GameAssets::isCached(_hole->gagImage);
  Gate::Hold spinner = takesTime ? RefreshingData::show(false) : Gate::Hold();
  GameAssets::loadImage(_hole->gagImage, [onLoaded, spinner](Picture picture) mutable {
    spinner.release();
    onLoaded(std::move(picture));
  });
}

void PostCard::show(const Picture& picture, bool animate, const Callback<>& onClosed) {
  // _image is still set while the picture flies back, so the card can't be shown again before that
  // ends.
  if (!picture || _image || shown() || !onStage()) return onClosed();
  OpenStack::push(self(this));
  _onClosed = onClosed;
  // Over the notification strip, too: the tap that puts the picture back must open nothing.
  _cover = stage()->getLayer(VortStage::LAYER_TOP)->addChild(makeScreenCover(0x000000, CoverDarkness));
  addImageOf(picture);
  if (animate) return zoomIn();
  _image->setX(ShownAt.x);
  _image->setY(ShownAt.y);
  _image->setRotation(ShownTurn);
  waitForTap();
}

// The thumbnail tells how large the picture is, however fine its file.
void PostCard::addImageOf(const Picture& picture) {
  constexpr double MostWidth = 900, MostHeight = 680;
  const double width = _thumbTexture ? std::min(_thumbTexture->Width() / ThumbScale, MostWidth) : MostWidth;
  // Bitmap pixels per unit, from the tighter of the two limits: 1600 x 1200 pixels at width 800
  // give max(2, 1.76) = 2, so the picture measures 800 x 600.
  const double density = std::max(picture->width() / width, picture->height() / MostHeight);
  _image = make<VortImage>(make<VortTextureAtlas>(make<BitmapTextureSource>(picture, density))->addWhole());
  _image->name = "postcard";
  _image->center();
  _cover->parent()->addChild(_image);
}

Point PostCard::placeOverThumbnail() const {
  if (!_thumbTexture || !stage()) return ShownAt;
  const Point corner =
      stage()->globalToLocal(localToGlobal({_thumbTexture->OffsetX, _thumbTexture->OffsetY}));
  // The picture is placed by its centre, so the scaled offset is added to the corner: an offset of
  // 400 adds 60.
  return {corner.x + _image->offsetX() * ThumbScale, corner.y + _image->offsetY() * ThumbScale};
}

void PostCard::zoomIn() {
  constexpr double DarkenSeconds = 0.2, Seconds = 0.3, Overshoot = 1.1;
  const Point from = placeOverThumbnail();
  GenericEaser::fadeIn(_cover, DarkenSeconds, CoverDarkness);
  _motion = GenericEaser::translate(_image, from.x, from.y, ShownAt.x, ShownAt.y, Seconds,
                                    GenericEaser::ACCEL, bind(&PostCard::settle))
                ->addProp("scaleX", ThumbScale, Overshoot)
                ->addProp("scaleY", ThumbScale, Overshoot)
                ->addProp("rotation", ThumbTurn, ShownTurn);
}

void PostCard::settle() {
  constexpr double Seconds = 0.1, RestingTurn = -3;
  // Listening starts after the zoom, so the tap that opened the picture can't close it as well.
  waitForTap();
  _motion = GenericEaser::scaleTo(_image, 1, 1, Seconds, GenericEaser::DEACCEL)
                ->addProp("rotation", ShownTurn, RestingTurn);
}

void PostCard::waitForTap() {
  Platform::the().display->root()->addEventListener(Util::TouchClickEvent, bind(&PostCard::close));
}

void PostCard::close() {
  constexpr double Seconds = 0.2, FadeSeconds = 0.05;
  // Without a cover nothing is open or the way back has begun, so a second call does nothing.
  if (!_cover) return;
  Platform::the().display->root()->removeEventListener(Util::TouchClickEvent, bind(&PostCard::close));
  std::exchange(_cover, nullptr)->removeFromParent();
  OpenStack::remove(*this);
  if (const auto motion = _motion.lock()) motion->terminate();
  if (!onStage()) return removeImage();

  const Point to = placeOverThumbnail();
  // Scale and turn start from their present values, as closing can come in the middle of the zoom.
  GenericEaser::translateTo(_image, to.x, to.y, Seconds, nullptr, bind(&PostCard::removeImage))
      ->addProp("scaleX", _image->scaleX(), ThumbScale)
      ->addProp("scaleY", _image->scaleY(), ThumbScale)
      ->addProp("rotation", _image->rotation(), ThumbTurn);
  GenericEaser::stepProp(_image, "alpha", {1, 0}, {Seconds - FadeSeconds, FadeSeconds});
}

void PostCard::removeImage() {
  std::exchange(_image, nullptr)->removeFromParent();
  interactive = true;
  // Emptied before the call, so it runs once and may itself show a picture with a new callback.
  std::exchange(_onClosed, nullptr)();
}
