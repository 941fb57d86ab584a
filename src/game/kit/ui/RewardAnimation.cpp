/*
 * Hangs the rays in two containers and turns these in opposite directions on each update, sliding
 * every ray in or out so that its foot stays on an ellipse that does not turn. setUp builds it all
 * at alpha 0 and must come first; start hooks the update and shows it, and stop ends in cleanUp,
 * at once or after a fade. A ray's holder carries its angle and pulsing alpha, its image the
 * length and distance, so the animations don't disturb each other.
 */
#include "game/kit/ui/RewardAnimation.h"

#include <cmath>
#include <utility>

#include "framework/Util.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

// Ownership is read from the member, as the parameter is empty after the move; this relies on
// _rayTexture being declared before _ownsRayTexture. Offsets of zero or less take the default
// ellipse.
RewardAnimation::RewardAnimation(std::shared_ptr<VortTexture> rayTexture, int numRays, int rotationRate,
                                 double widthOffset, double heightOffset, bool useEmitter)
    : _rayTexture(std::move(rayTexture)),
      _ownsRayTexture(!_rayTexture),
      _numRays(numRays),
      _rotationRate(rotationRate),
      _halfWidth(widthOffset > 0 ? widthOffset : DEFAULT_ELLIPSE_HALFWIDTH),
      _halfHeight(heightOffset > 0 ? heightOffset : DEFAULT_ELLIPSE_HALFHEIGHT),
      _useEmitter(useEmitter) {}

void RewardAnimation::setUp() {
  constexpr double MaxAlpha = 0.5, MaxAlphaCounterClockwise = 0.8;
  if (_ownsRayTexture) {
    const auto art = Platform::the().symbols->create("link_singleRay");
    if (art) _rayTexture = VortUtils::displayObjectToTexture(art);
  }
  if (_useEmitter && (_emitter = Sparks::make(Particles::FireworksConfig, Particles::StarTexture))) {
    addChild(_emitter);
  }

  _rayContainer = addChild(make<VortElementContainer>());
  _counterClockwise.container = _rayContainer->addChild(make<VortElementContainer>());
  _clockwise.container = _rayContainer->addChild(make<VortElementContainer>());
  for (int i = 0; i < _numRays; ++i) {
    // 15 rays stand 24 degrees apart, and the two sets start at the same angles.
    const double angle = i * 360.0 / _numRays;
    addRay(_clockwise, angle, MaxAlpha, false);
    addRay(_counterClockwise, angle, MaxAlphaCounterClockwise, true);
  }
  addGlow();
  placeRays(_clockwise);
  placeRays(_counterClockwise);
  setAlpha(0);
}

void RewardAnimation::addRay(RaySet& set, double angle, double maxAlpha, bool isWhitened) {
  const auto holder = set.container->addChild(make<VortElementContainer>());
  holder->setRotation(angle);
  const auto image = holder->addImage(_rayTexture);
  image->SourceBlend = image->DestinationBlend = BlendFactor::One;
  image->setScaleY(0.8 + Util::randNumber(0.5));
  if (isWhitened) {
    const double white = 50 + Util::randNumber(205);
    image->setColorTransform({.redOffset = white, .greenOffset = white, .blueOffset = white});
  }
  const double low = 0.1 + Util::randNumber(0.2);
  // The random span is what remains up to maxAlpha: a low of 0.2 under a limit of 0.5 leaves 0.3.
  const double high = low + Util::randNumber(maxAlpha - low);
  const auto pulse = GenericEaser::ease(holder, 0.5 + Util::randNumber(0.8), GenericEaser::WAVE);
  pulse->addProp("alpha", low, high);
  pulse->Repeat = true;
  _pulses.push_back(pulse);
  set.rays.push_back({holder, image});
}

void RewardAnimation::addGlow() {
  constexpr double GlowSize = 1.5;  // of the ellipse
  const auto texture = Textures::MiscGame->getTexture("pylon_glow");
  if (!texture) return;
  const auto glow = _rayContainer->addImage(texture);
  glow->center();
  glow->SourceBlend = glow->DestinationBlend = BlendFactor::One;
  // The default ellipse, 320 by 160, gets a glow of 480 by 240 whatever the texture's size.
  glow->setScaleX(GlowSize * 2 * _halfWidth / texture->Width());
  glow->setScaleY(GlowSize * 2 * _halfHeight / texture->Height());
}

// Each ray begins on the ellipse: a holder that is not turned points down.
void RewardAnimation::placeRays(const RaySet& set) const {
  for (const Ray& ray : set.rays) {
    const double angle = (ray.holder->rotation() + set.container->rotation()) * Util::DegreeToRadian;
    // The distance from the middle to the ellipse at an angle counted from straight down: by
    // default 80 at 0 degrees, about 101 at 45 and 160 at 90. Both rotations count, since the
    // ellipse stays still while the set turns, and so the distance changes with every turn.
    ray.image->setY(_halfWidth * _halfHeight /
                    std::hypot(_halfWidth * std::cos(angle), _halfHeight * std::sin(angle)));
  }
}

void RewardAnimation::start(bool fade) {
  TimeMan::addEventListener(UpdateEvent::UPDATE, bind(&RewardAnimation::onFrameUpdate));
  if (_emitter) _emitter->start();
  if (fade) {
    setAlpha(0);
    fadeTo(1);
  } else {
    setAlpha(1);
  }
}

void RewardAnimation::onFrameUpdate(UpdateEvent& event) {
  // At 30 degrees/s a delta of 1/60 s turns each set by half a degree.
  const double turn = _rotationRate * event.UpdateIdealDelta;
  _clockwise.container->setRotation(_clockwise.container->rotation() + turn);
  _counterClockwise.container->setRotation(_counterClockwise.container->rotation() - turn);
  placeRays(_clockwise);
  placeRays(_counterClockwise);
}

void RewardAnimation::raySurge() {
  constexpr double SurgeTime = 0.8, SurgeScale = 1.5;
  for (const RaySet* set : {&_clockwise, &_counterClockwise}) {
    for (const Ray& ray : set->rays) {
      const double length = ray.image->scaleY();
      const auto surge = GenericEaser::ease(ray.image, SurgeTime, GenericEaser::WAVE);
      surge->addProp("scaleY", length, length * SurgeScale);
      surge->Reset = true;
    }
  }
}

void RewardAnimation::stop(bool fade) {
  endFade();
  // Calls off a surge that is still due, so that it can't begin during the fade.
  TimeMan::cancelCall(bind(&RewardAnimation::raySurge));
  if (const auto emitter = std::exchange(_emitter, nullptr)) emitter->stop();
  if (fade) {
    fadeTo(0, bind(&RewardAnimation::cleanUp));
  } else {
    cleanUp();
  }
}

void RewardAnimation::fadeTo(double alpha, const Callback<>& onDone) {
  // Two fades would fight over alpha. The new one starts from the present value: a stop at 0.6
  // goes from 0.6 to 0.
  endFade();
  _fade = GenericEaser::ease(self(this), FADE_INOUT_TIME, GenericEaser::LINEAR, onDone)
              ->addProp("alpha", this->alpha(), alpha);
}

void RewardAnimation::endFade() {
  if (const auto fade = _fade.lock()) fade->terminate();
}

void RewardAnimation::cleanUp() {
  // Leaving the parent may drop the last hold on this object while the method still runs.
  const auto keepAlive = shared_from_this();
  // Comes before the sets are emptied, as onFrameUpdate uses their containers.
  TimeMan::removeEventListener(UpdateEvent::UPDATE, bind(&RewardAnimation::onFrameUpdate));
  TimeMan::cancelCall(bind(&RewardAnimation::raySurge));
  endFade();
  removeFromParent();
  removeChildren();
  for (const auto& pulse : std::exchange(_pulses, {})) pulse->terminate();
  _clockwise = _counterClockwise = {};
  // A texture that was passed in belongs to the caller and is only let go.
  if (_ownsRayTexture && _rayTexture) _rayTexture->Atlas.dispose();
  _rayTexture.reset();
}

double RewardAnimation::scaleX() const {
  return _rayContainer ? _rayContainer->scaleX() : 1;
}
double RewardAnimation::scaleY() const {
  return _rayContainer ? _rayContainer->scaleY() : 1;
}

void RewardAnimation::setScaleX(double scale) {
  if (!_rayContainer) return;
  _rayContainer->setScaleX(scale);
  fitEmitter();
}
void RewardAnimation::setScaleY(double scale) {
  if (!_rayContainer) return;
  _rayContainer->setScaleY(scale);
  fitEmitter();
}

void RewardAnimation::fitEmitter() {
  if (!_emitter) return;
  // The stars are not inside the ray container and need a scale of their own: 2 by 1 gives them
  // 1.5 both ways.
  const double mean = (scaleX() + scaleY()) / 2;
  _emitter->setScaleX(mean);
  _emitter->setScaleY(mean);
}
