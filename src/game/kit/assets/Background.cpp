/*
 * Keeps the scenery behind the game: one picture per scene, with a midground, a foreground and
 * clouds. goTo() changes the scene by sliding the old and the new picture together;
 * setGameBackground() changes the course, behind a black cover if the game scene is showing. Both
 * wait for the new texture to be uploaded before it is seen. Current scene, scenery and picture
 * are static, while the layers belong to the one Singleton. The Singleton must be on a stage and
 * init() must have run before scenes, courses or light are changed, since these methods use the
 * layers without a check.
 */
#include "game/kit/assets/Background.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "framework/easing/GenericEaser.h"
#include "game/kit/assets/Clouds.h"
#include "game/kit/assets/Midground.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double MoveSeconds = Background::TransitionTime * Background::UNDERGROUND_TIME_MULTIPLIER;
constexpr double CoverSeconds = 0.3;
constexpr double CloudsWaitSeconds = 0.2;  // after the view has landed

constexpr std::uint32_t PlainGround = 0xFF8DC74A;  // in place of a picture that can't be shown

using Texture = std::shared_ptr<VortTexture>;

// Calls back when the texture has been uploaded, or can't be.
void whenReady(const VortElement& element, const Texture& texture, const Callback<>& onReady) {
  // With nothing to upload, or nowhere to upload it, onReady runs before this returns.
  if (!texture || !element.stage()) return onReady();
  texture->Atlas.bind(*element.stage(), onReady);
}

bool isShowable(const Texture& texture) {
  return texture && texture->Atlas.isUploaded();
}

void shift(const std::shared_ptr<VortElement>& element, double distance, const Easer& easer,
           const Callback<>& onDone = nullptr) {
  // The distance is added to the present y, so elements at different heights keep their spacing.
  GenericEaser::ease(element, MoveSeconds, easer, onDone)
      ->addProp("y", element->y(), element->y() + distance);
}

// What a coloured light does to every colour. A light that only took away would turn green grass to mud: it
// also lends the scenery some of its own hue. Red lends most, to outshine the blue of sky and ice, but gives
// way to blue in the light, or violet would turn the grass pink.
ColorTransform litBy(std::uint32_t light) {
  constexpr double RedGlow = 0.59, Glow = 0.38, RedLostToBlue = 0.61;
  const double red = light >> 16 & 255, green = light >> 8 & 255, blue = light & 255;
  // The grey part is what all three channels share; only what rises above it counts as hue. White
  // has none and changes nothing. Pure red, 0xFF0000, adds about 150 to red, but violet, 0xFF00FF,
  // only about 59, as 0.61 of its blue is taken off first.
  const double grey = std::min({red, green, blue});
  // In blue light the difference is negative; it must not darken red a second time.
  const double redHue = std::max(0.0, red - grey - RedLostToBlue * (blue - grey));
  return {.redMultiplier = red / 255,
          .greenMultiplier = green / 255,
          .blueMultiplier = blue / 255,
          .redOffset = redHue * RedGlow,
          .greenOffset = (green - grey) * Glow,
          .blueOffset = (blue - grey) * Glow};
}

}  // namespace

Background::Background() {
  Singleton = this;
  interactive = false;
}

Background::~Background() {
  // An older Background that dies after a newer one was made must leave the shared state alone.
  if (Singleton != this) return;
  Singleton = nullptr;
  CurrBackground.clear();
  LastBackground.clear();
  Game.reset();
  BackgroundImg.reset();
}

void Background::init() {
  if (!Singleton->_backgrounds) Singleton->build();
}

void Background::build() {
  _backgrounds = addChild(make<VortElementContainer>());
  // VisibleOffset is cut to a whole unit: the pictures begin at the very edge of the display.
  _backgrounds->setX(globalToLocal({0, 0}).x);
  _midgrounds = addChild(make<Midground>());
  _midgrounds->visible = _midgrounds->interactive = false;
  _foregrounds = stage()->getLayerBase()->addChild(make<VortElementContainer>());
  _foregrounds->setX(AppBase::VisibleOffset);
  _foregrounds->interactive = false;
  // Made here, but added to the scene only when the sky is shown.
  _clouds = make<Clouds>();
}

Texture Background::getBackgroundTexture(const std::string& scene) {
  if (scene == SKY) return Textures::Sky;
  // Without an underground picture this scene falls through to that of the game, as does an
  // unknown name. The result is null while no scenery is set.
  if (scene == UNDERGROUND && Textures::Underground) return Textures::Underground;
  if (scene == UNDERGROUND_TRANSITION) return Textures::UndergroundTransition;
  return getGameBackgroundTexture();
}

Texture Background::getGameBackgroundTexture() {
  return Game ? Game->backgroundTexture : nullptr;
}

// From scene to scene.

void Background::goTo(const std::string& scene, const Callback<>& onDone) {
  // Already there: the caller still gets its answer, at once.
  if (scene == CurrBackground) return onDone();
  Singleton->changeScene(scene, onDone);
}

void Background::changeScene(const std::string& scene, const Callback<>& onDone) {
  // Both names must be set before prepareMove(), which reads the direction from them.
  LastBackground = std::exchange(CurrBackground, scene);
  // One continuation is kept; a new change of scene replaces one that is still waiting.
  _continuation = onDone;
  // showPicture() is about to replace BackgroundImg, and the move needs the old picture as well.
  const std::shared_ptr<VortImage> former = BackgroundImg;
  showPicture(getBackgroundTexture(scene));
  if (scene == SKY && _clouds) addChild(_clouds);
  // The first scene has nothing to slide away from, so it is simply there.
  if (LastBackground.empty()) return std::exchange(_continuation, nullptr)();

  const Move move = prepareMove(*former, *BackgroundImg);
  const Callback<> start([self = self(this), move] { self->startMove(move); });
  whenReady(*this, BackgroundImg->texture(), [start] { TimeMan::callAfterNextFrame(start); });
}

void Background::showPicture(const Texture& texture) {
  BackgroundImg = _backgrounds->addImage(texture);
  // The sky alone is fitted to the screen. The other pictures keep their size, and prepareMove()
  // reckons with their unscaled height.
  if (texture && texture == Textures::Sky) stretchPicture();
  applyLight();
}

void Background::stretchPicture() {
  const VortTexture& texture = *BackgroundImg->texture();
  BackgroundImg->setScaleX(AppBase::fullScreen().width / texture.Width());
  BackgroundImg->setScaleY(AppBase::ScreenHeight / texture.Height());
}

void Background::replaceMissingPicture() {
  // Call this only after whenReady() has called back, or a picture still being uploaded would be
  // replaced.
  if (!stage() || isShowable(BackgroundImg->texture())) return;
  BackgroundImg->setTexture(VortUtils::anythingToTexture(std::make_shared<Bitmap>(8, 8, false, PlainGround)));
  stretchPicture();
}

// Puts the new picture where it will come from.
Background::Move Background::prepareMove(VortImage& from, VortImage& to) {
  if (LastBackground == SKY && CurrBackground == GAME) {
    // The new picture waits below the screen, with room for the clouds in between. A negative
    // distance moves everything up.
    const double distance = AppBase::ScreenHeight + Clouds::Height;
    to.setY(distance);
    return {-distance, GenericEaser::POWERIN, true};
  }
  const Texture strip = Textures::UndergroundTransition;
  const bool down = LastBackground == GAME && CurrBackground == UNDERGROUND;
  const bool up = LastBackground == UNDERGROUND && CurrBackground == GAME;
  // For another pair of scenes, or with a picture missing, the move stays empty and startMove()
  // swaps the pictures in place.
  if (!strip || !Textures::Underground || !from.texture() || !to.texture() || (!down && !up)) return {};

  const auto between = _backgrounds->addChildAt(make<VortImage>(strip, false), 1);
  if (down) {
    // Going down, the strip joins the lower edge of the old picture and the new one follows below.
    // With a height of 800, no offset and a strip of 300, the strip stands at 800, the new picture
    // at 1100, and the move of -1100 brings it to 0.
    between->setY(from.y() + from.texture()->Height() + from.texture()->OffsetY);
    to.setY(between->y() + strip->Height());
    UndergroundPos = to.y();
    UndergroundTranslate = -to.y();
    return {UndergroundTranslate, GenericEaser::POWERINOUT};
  }
  // Going up, the same stack is built above: the strip at -300, the game picture at -1100, and the
  // move is 1100 downwards.
  between->setY(-strip->Height());
  to.setY(between->y() - to.texture()->Height() - to.texture()->OffsetY);
  UndergroundPos = from.y();
  UndergroundTranslate = -to.y();
  return {UndergroundTranslate, GenericEaser::POWERIN};
}

void Background::startMove(const Move& move) {
  replaceMissingPicture();
  // The foreground hangs in the midground during the move, so it travels along without a tween of
  // its own.
  moveForegroundToBack();
  const Callback<> done([self = self(this), move] { self->moveDone(move); });
  if (move.distance == 0) {
    _midgrounds->visible = CurrBackground == GAME;
    return done();
  }
  if (move.leavesSky) {
    SoundEffects::play(SoundEffects::LogoDrop);
    if (_clouds) shift(_clouds, move.distance, move.easer);
    // The midground starts as far down as the new picture and reaches 0 together with it.
    _midgrounds->setY(-move.distance);
    _midgrounds->visible = true;
  }
  shift(_midgrounds, move.distance, move.easer);
  for (int i = 1; i < _backgrounds->numChildren(); ++i)
    shift(_backgrounds->getChildAt(i), move.distance, move.easer);
  // The bottom picture is there in every move, so it carries the callback; on each of them
  // moveDone() would run several times.
  shift(_backgrounds->getChildAt(0), move.distance, move.easer, done);
}

// Taking pictures from the bottom leaves the newest one, which was added last.
void Background::moveDone(const Move& move) {
  while (_backgrounds->numChildren() > 1) _backgrounds->removeChildAt(0);
  if (_continuation) TimeMan::callAfterNextFrame(std::exchange(_continuation, nullptr));
  // Back from the underground, its picture and the strip give up their texture memory.
  if (LastBackground == UNDERGROUND) {
    for (const Texture& texture : {Textures::Underground, Textures::UndergroundTransition}) {
      if (texture) texture->Atlas.dispose();
    }
  }
  if (!move.leavesSky) return;
  Textures::Sky->Atlas.dispose();
  TimeMan::callAfter(bind(&Background::letCloudsGo), CloudsWaitSeconds);
  // After the drop the scenery springs twice, the second time half as deep and faster.
  bounce(60, 0.3, bind(&Background::bounceAgain));
}

void Background::bounce(double depth, double seconds, const Callback<>& onDone) {
  const auto swing = [&](const std::shared_ptr<VortElement>& element, double rest,
                         const Callback<>& done = nullptr) {
    const auto tween = GenericEaser::ease(element, seconds, GenericEaser::WAVE, done);
    tween->addProp("y", rest, rest + depth);
    tween->Reset = true;
  };
  if (_clouds) swing(_clouds, _clouds->y());
  // A change of course may have cut the move short, with the foreground still on its way.
  swing(_midgrounds, 0);
  // Only the picture carries onDone, so the second bounce starts once although several elements
  // swing.
  swing(BackgroundImg, 0, onDone);
}

void Background::bounceAgain() {
  bounce(30, 0.2);
}

void Background::letCloudsGo() {
  if (_clouds) _clouds->depart(bind(&Background::cloudsHaveGone));
}

// From course to course.

void Background::setGameBackground(const std::shared_ptr<GameBackground>& scenery) {
  if (!scenery || scenery == Game) return;
  // Set even without a Singleton, so that scenery chosen early is there when a scene asks for its
  // picture.
  const auto previous = std::exchange(Game, scenery);
  if (!Singleton) return;
  // In another scene the game picture is not on view. The layers are changed directly, and the
  // picture is fetched when goTo() leads to the game.
  if (CurrBackground == GAME) return Singleton->changeCourse(previous);
  Singleton->layOutCourse();
}

void Background::changeCourse(const std::shared_ptr<GameBackground>& previous) {
  const auto cover = addCover();
  // The foreground may hang in another container, above the cover; it has to come back below it to
  // be hidden.
  moveForegroundToBack();
  // The scenery is remembered as it is now. If B and then C are chosen in quick succession, the
  // callback for B finds C in Game and only removes its own cover.
  const Callback<> black(
      [self = self(this), scenery = Game, previous, cover] { self->showCourse(scenery, previous, cover); });
  GenericEaser::fadeIn(cover, CoverSeconds, 1, black);
}

// Behind the cover. A picture that can't be shown gives way to the scenery before it, and that one to a plain
// ground.
void Background::showCourse(const std::shared_ptr<GameBackground>& scenery,
                            const std::shared_ptr<GameBackground>& fallback,
                            const std::shared_ptr<VortRect>& cover) {
  if (scenery != Game) return cover->removeFromParent();  // the next change is under way
  layOutCourse();
  // On the second pass, with the fallback, the picture has already been detached by the first one
  // and is not disposed of again.
  if (BackgroundImg->parent() && BackgroundImg->texture()) BackgroundImg->texture()->Atlas.dispose();
  _backgrounds->removeChildren();

  const Texture picture = scenery->backgroundTexture;
  whenReady(*this, picture, [self = self(this), scenery, fallback, cover, picture] {
    // Asked once more, since the scenery may have changed during the upload.
    if (scenery != Game) return cover->removeFromParent();
    // The second pass gets no fallback, so this happens once at the most; after that
    // replaceMissingPicture() steps in.
    if (fallback && self->stage() && !isShowable(picture)) {
      Console::warning("No picture for the scenery: the former one stays");
      // Must come before the call, which gives up if its scenery is not the one in Game.
      Game = fallback;
      return self->showCourse(fallback, nullptr, cover);
    }
    self->showPicture(picture);
    self->replaceMissingPicture();
    moveForegroundToBack();
    GenericEaser::fadeOut(cover, CoverSeconds, nullptr, true);
  });
}

void Background::layOutCourse() {
  _foregrounds->removeChildren();
  if (const auto piece = Game->storeForegroundTexture()) _foregrounds->addImage(piece);
  _midgrounds->update(Game.get());
  moveForegroundToBack();
  // The foreground pieces are new and have no tint yet.
  applyLight();
}

std::shared_ptr<VortRect> Background::addCover() {
  const Rect area = AppBase::fullScreen();
  const auto cover = addChild(make<VortRect>(static_cast<int>(area.width), static_cast<int>(area.height), 0));
  cover->setX(area.x - AppBase::VisibleOffset);
  cover->setY(area.y);
  // It starts invisible; the caller decides how dark it becomes and how fast.
  cover->setAlpha(0);
  return cover;
}

// Light and dark.

void Background::setLight(std::uint32_t color) {
  if (!Singleton) return;
  // The colour is stored as well, because pictures and pieces added later are tinted with it.
  Singleton->_light = color;
  Singleton->applyLight();
}

void Background::applyLight() {
  const ColorTransform light = litBy(_light);
  if (BackgroundImg) BackgroundImg->setColorTransform(light);
  _midgrounds->setLight(light);
  for (int i = 0; i < _foregrounds->numChildren(); ++i) _foregrounds->getChildAt(i)->setColorTransform(light);
}

void Background::darken() {
  // A veil that is already there is kept, so repeated calls do not add up to a deeper dark.
  if (_veil) return;
  _veil = addCover();
  GenericEaser::fadeIn(_veil, 0.6, 0.3);
}

void Background::undarken() {
  // The member is cleared before the fade, so darken() can lay a new veil while the old one is
  // still fading.
  if (_veil) GenericEaser::fadeOut(std::exchange(_veil, nullptr), 0.5, nullptr, true);
}

// The foreground.

void Background::reparentForeground(VortElementContainer& container) {
  if (!Singleton) return;
  const auto& foreground = Singleton->_foregrounds;
  if (const auto* parent = foreground->parent()) {
    // x is converted by way of screen coordinates, so the foreground does not jump sideways when
    // its parent changes; y is kept as it is.
    const Point place = parent->localToGlobal({foreground->x(), foreground->y()});
    foreground->setX(container.globalToLocal(place).x);
  }
  container.addChild(foreground);
}

void Background::moveForegroundToBack() {
  if (!Singleton) return;
  Singleton->_midgrounds->addChild(Singleton->_foregrounds);
  // Inside the midground it needs no shift of its own, so an x left from another container is
  // dropped.
  Singleton->_foregrounds->setX(0);
}
