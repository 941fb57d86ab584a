/*
 * Builds one course's map in three layers and keeps its pictures within limits shared by all maps.
 * `setUp` makes the pins, texts and banner but loads no course picture; `setVisible` loads the
 * coarse one when the map comes into view, and `swapMaps` adds the fine one on top. Each load goes
 * through a `RecentMaps` list, which names the map that must give its pictures up. `update` brings
 * pins, gate, postcards and friends in line with the player's progress, and does nothing while the
 * map is out of view.
 */
#include "game/screens/map/Map.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/PlayerCart.h"
#include "game/screens/map/PostCard.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// The maps that hold pictures of one kind, the one seen longest ago first.
class RecentMaps {
 public:
  // Maps that no longer exist go along with it, so they do not count towards the limit.
  void remove(const Map& map) {
    std::erase_if(_maps, [&](const auto& other) { return other.expired() || other.lock().get() == &map; });
  }
  // Answers the map that has to make room, or none.
  std::shared_ptr<Map> use(const std::shared_ptr<Map>& map, std::size_t limit) {
    // Moves the map to the end. With a limit of 3 and A, B, C listed, D makes four and A is
    // answered; using B again gives A, C, B and no answer. A stays listed until its dispose method
    // takes it off.
    remove(*map);
    _maps.push_back(map);
    return _maps.size() > limit ? _maps.front().lock() : nullptr;
  }

 private:
  std::vector<std::weak_ptr<Map>> _maps;
};

RecentMaps highResMaps, lowResMaps;

}  // namespace

std::shared_ptr<VortTextRendered> Map::addMapText(VortElementContainer& holder, const Rect& box,
                                                  std::string_view text, int style, double size) {
  const auto label = make<VortTextRendered>(static_cast<int>(box.width), static_cast<int>(box.height), text,
                                            TextStyles::getTextFormat(style, size, TextAlign::Center));
  label->setFilters(TextStyles::getTextFilters(style, size));
  label->setX(box.x);
  label->setY(box.y);
  label->setDisposable(false);
  return holder.addChild(label);
}

Map::Map(std::shared_ptr<CourseDescriptor> course) : _course(std::move(course)) {}

void Map::setUp() {
  name = "course" + std::to_string(_course->id());
  visible = false;
  _pictures = addChild(make<VortElementContainer>());
  _ornaments = addChild(make<VortElementContainer>());
  _pins = addChild(make<VortElementContainer>());
  addBanner();
  for (const auto& hole : _course->holes()) {
    _holes.push_back(_pins->addChild(make<MapHole>(hole)));
    _holes.back()->setEnabled(_holes.back()->shouldEnable());
  }
  for (const auto& text : _course->buildMapText()) _pins->addChild(text);
  KestrinTarvo::Singleton->addEventListener(PlayerItems::UnlocksUpdatedEvent, bind(&Map::update));
}

void Map::cleanup() {
  disposeLowResTextures();
  _holes.clear();
  _pins->removeChildren();
  removeFromParent();
}

// The banner comes round the nearer edge of the map.
void Map::addBanner() {
  constexpr double Hidden = -1000, Overhang = 3;
  const Point place = _course->mapBannerLocation();
  if (place.x <= Hidden) return;
  const auto banner = _pins->addChild(make<VortElementContainer>());
  banner->name = "banner";
  banner->interactive = false;
  banner->setX(place.x);
  banner->setY(place.y);
  const auto cloth = banner->addImage(Textures::Map->getTexture("banner"));
  // Scaling by -1 mirrors the cloth to the left of its origin; the shift brings it back. A cloth
  // 250 wide then covers 3 to 253. The titles hang on the banner, not the cloth, so they stay
  // readable.
  if (place.x > 0) {
    cloth->setScaleX(-1);
    cloth->setX(cloth->texture()->Width() + Overhang);
  }
  const std::string title = LocalizedStrings::fill(L["COURSE"], {{"%id%", std::to_string(_course->id())}});
  addMapText(*banner, {25, 14, 200, 60}, title, TextStyles::YELLOW_GAME, 45);
  addMapText(*banner, {25, 79, 200, 36}, _course->name(), TextStyles::BROWN_STANDARD, 24);
}

int Map::getHeight() const {
  return _course->mapHeight();
}

std::shared_ptr<MapHole> Map::getMapHole(int holeId) const {
  const auto pin = std::ranges::find(_holes, holeId, &MapHole::id);
  return pin != _holes.end() ? *pin : nullptr;
}

// Pictures.

void Map::setVisible(bool isInView) {
  // Taken before `visible` changes; `update` below needs `visible` to be set already.
  const bool comesIn = isInView && !visible;
  visible = isInView;
  if (!visible) return;
  // With a coarse picture at hand the fine one waits for `swapMaps`; otherwise it is loaded at
  // once.
  if (UseLowResMaps && _course->mapLowResTexture()) {
    if (!hasTextures() && !hasLowResTextures()) buildLowResMap();
    if (const auto oldest = lowResMaps.use(self(this), MaxLowResMapsLoaded)) oldest->disposeLowResTextures();
  } else {
    swapMaps();
  }
  if (comesIn) update();
}

void Map::swapMaps() {
  if (!visible) return;
  if (!hasTextures()) buildHighResMap();
  // The map itself now stands last in the list, so it is not the one to be emptied.
  if (const auto oldest = highResMaps.use(self(this), MaxMapsLoaded)) oldest->disposeTextures();
}

void Map::buildLowResMap() {
  const auto texture = _course->mapLowResTexture()->textureAt(0);
  _lowResPicture = _pictures->addImage(texture, 0, 0, _course->mapWidth() / texture->Width(),
                                       getHeight() / texture->Height());
}

void Map::buildHighResMap() {
  VortTextureAtlas& atlas = *_course->mapTextureAtlas();
  std::shared_ptr<VortTexture> whole;
  for (int i = 0; i < atlas.numTextures(); ++i) {
    const auto texture = atlas.textureAt(i);
    if (texture->Name.find("thumb") != std::string::npos) continue;
    // The first texture as high as the map is the picture, with rounding so that 1199.6 passes for
    // 1200. Any other one is an ornament.
    if (!whole && std::lround(texture->Height()) >= getHeight()) {
      whole = texture;
    } else {
      _ornaments->addImage(texture);
    }
  }
  for (const auto& hole : _course->holes()) {
    if (hole->hasGag()) _postCards.push_back(_ornaments->addChild(make<PostCard>(atlas, hole)));
  }
  // The cards are new, and no `update` need follow when the map was in view before.
  updateGags();
  showHighResMap(whole);
}

void Map::showHighResMap(const std::shared_ptr<VortTexture>& whole) {
  // Set even when there is no whole picture, so `hasTextures` holds and the map is not built
  // again.
  _mapAtlas = _course->mapTextureAtlas();
  if (whole) _picture = _pictures->addImage(whole);
  _mapAtlas->bind(*KestrinTarvo::GameStage, Callback<>(bind(&Map::onHighResUploaded)).weak());
}

// The coarse picture stays where the fine one could not be had.
void Map::onHighResUploaded() {
  // After `disposeTextures` a late call stops at the null `_picture` and does not touch the null
  // `_mapAtlas`.
  if (_lowResPicture && _picture && _mapAtlas->isUploaded()) _lowResPicture->visible = false;
}

void Map::disposeTextures() {
  for (const auto& postCard : std::exchange(_postCards, {})) postCard->cleanup();
  _ornaments->removeChildren();
  _pictures->removeChild(std::exchange(_picture, nullptr));
  if (const auto atlas = std::exchange(_mapAtlas, nullptr)) atlas->dispose();
  highResMaps.remove(*this);
  if (_lowResPicture) _lowResPicture->visible = true;
}

void Map::disposeLowResTextures() {
  disposeTextures();
  // The local pointer keeps the picture, and with it the way to its atlas, after it has left the
  // parent.
  if (const auto picture = std::exchange(_lowResPicture, nullptr)) {
    picture->removeFromParent();
    picture->texture()->Atlas.dispose();
  }
  lowResMaps.remove(*this);
}

// The player's progress.

void Map::update() {
  if (!visible) return;
  for (const auto& pin : _holes) pin->setEnabled(pin->shouldEnable());
  updateLock();
  updateGags();
  updateFriends();
}

void Map::updateFriends() {
  for (const auto& pin : _holes) pin->updateFriends();
}

void Map::updateGags() {
  for (const auto& postCard : _postCards) postCard->update();
}

// Of all closed courses only the one after the player's shows its gate.
void Map::updateLock() {
  const auto lastWon = MapCourses::getHoleByID(PlayerItems::getHighestHoleCompleted());
  // With the last win in course 4 this holds for course 5. If no hole is found for the last win,
  // there is no gate.
  const bool isNext = lastWon && lastWon->courseID == _course->id() - 1;
  if (isNext && !_holes.empty() && PlayerItems::isHoleLocked(_holes.front()->id())) {
    if (!_lock) buildLock();
  } else {
    removeChild(std::exchange(_lock, nullptr));
  }
}

void Map::buildLock() {
  constexpr Point FromPin{10, -110};
  constexpr double Turn = -5;
  const HoleDescriptor& first = *_holes.front()->holeData();
  _lock = addChild(make<VortElementContainer>());
  _lock->name = "starGate";
  _lock->interactive = false;
  const auto texture = _lock->addImage(Textures::Map->getTexture("starGate"))->texture();
  _lock->setOffsetX(texture->Width() / 2);
  _lock->setOffsetY(texture->Height() / 2);
  // The offsets make the middle the point to turn and scale about. Adding them to the position
  // keeps `FromPin` the way to the upper left corner, before the turn: with a width of 120, the
  // middle is at `first.x` + 60 + 10.
  _lock->setX(first.x + _lock->offsetX() + FromPin.x);
  _lock->setY(first.y + _lock->offsetY() + FromPin.y);
  _lock->setRotation(Turn);
  addMapText(*_lock, {31, 82, 60, 32}, std::to_string(first.unlockStars()), TextStyles::YELLOW_GAME, 30);
}

void Map::animateLock() {
  constexpr double Scale = 1.25, Seconds = 0.4;
  if (_lock) GenericEaser::scaleBounce(_lock, Scale, Seconds);
}

void Map::addPlayerToMap(const std::shared_ptr<VortElement>& player) {
  _pins->addChild(player);
}

void Map::addCameraToMap(const std::shared_ptr<VortElement>& camera, bool onTop) {
  _pins->addChild(camera);
  const auto player = _pins->getChildByName(PlayerCart::Name);
  // Adding the player again puts it on top of the camera.
  if (player && !onTop) _pins->addChild(player);
}
