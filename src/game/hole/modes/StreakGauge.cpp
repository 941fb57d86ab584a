/*
 * Draws the same card twice, grey below and coloured above, and shows the coloured one through a
 * mask that grows from the bottom edge. The height of the mask is itself the level: `level` reads
 * it back, motions ease it, and the lightning follows it frame by frame. The glow of the pylons
 * runs as a chain of pulses that is independent of the level.
 */
#include "game/hole/modes/StreakGauge.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr Point LeftPylon{-55, -43}, RightPylon{55, -36};  // their heads
constexpr double GaugeBurstY = -40, GaugeBurstSeconds = 0.2;

double maskScaleAt(double level) {
  constexpr double Lowest = 0.01;
  // With a mask picture 64 units high, level 0.5 gives 0.5 * 128 / 64 = 1. The scale never reaches
  // zero, so an empty gauge reads back as level 0.01.
  return std::max(Lowest, level) * StreakGauge::CardHeight / Textures::SquareMask->Height();
}

}  // namespace

void StreakGauge::setUp() {
  addCard();
  addLightning();
  addPylons();
}

void StreakGauge::addCard() {
  constexpr std::uint32_t Grey = 0x777777;
  const auto face = hudPicture(Textures::Cards, "card_chance");
  _greyCard = addImage(face, -CardWidth / 2, -CardHeight / 2);
  _greyCard->setTintMult(Grey);
  _mask = addImage(Textures::SquareMask, -CardWidth / 2, CardHeight / 2,
                   CardWidth / Textures::SquareMask->Width(), maskScaleAt(0));
  // The offset puts the lower edge of the mask on the lower edge of the card, so scaling lets it
  // grow upwards.
  _mask->setOffsetY(Textures::SquareMask->Height());
  _mask->visible = false;
  addImage(face, -CardWidth / 2, -CardHeight / 2)->setMask(_mask);
}

void StreakGauge::addLightning() {
  constexpr double ZapHeight = 36;
  _lightning = addChild(make<VortElementContainer>());
  _lightning->visible = false;
  for (std::size_t i = 0; i < _zaps.size(); ++i) {
    const auto bolt = hudPicture(Textures::Megas, "Zap" + std::to_string(i));
    _zaps[i] = _lightning->addImage(bolt, 0, 0, CardWidth / bolt->Width(), ZapHeight / bolt->Height());
    // With its middle as the origin, a bolt can be mirrored and tilted in `showNextZap` without
    // leaving its place.
    _zaps[i]->setOffsetX(bolt->OffsetX + bolt->Width() / 2);
    _zaps[i]->setOffsetY(bolt->OffsetY + bolt->Height() / 2);
    _zaps[i]->visible = false;
  }
  if ((_sparks = Sparks::make(Particles::DefuseSparkleConfig))) addChild(_sparks);
}

void StreakGauge::addPylons() {
  constexpr double PylonsTop = -58, GlowScale = 2;
  const auto pylons = hudPicture("streak_pylons");
  addImage(pylons, -pylons->Width() / 2, PylonsTop);
  _glow = addChild(make<VortElementContainer>());
  _glow->setAlpha(0);
  for (const Point head : {LeftPylon, RightPylon}) {
    _glow->addImage(hudPicture("pylon_glow"), head.x, head.y, GlowScale, GlowScale, 0, true, false, true);
  }
}

// The level.

double StreakGauge::level() const {
  return _mask->scaleY() / maskScaleAt(1);
}

void StreakGauge::setLevel(double level) {
  if (const auto motion = _motion.lock()) motion->terminate();
  _isMoving = false;
  _mask->setScaleY(maskScaleAt(level));
}

void StreakGauge::moveLevel(double target, double unitsPerSecond, const Callback<>& onDone) {
  constexpr double FallFactor = 4, Negligible = 1e-6;
  // Ends the motion that runs, without its callback, and stays at the height it has reached.
  setLevel(level());
  // In units of the card's height: from level 0.25 to 0.5 it is 32, which takes 0.32 seconds at
  // 100 units a second. The same way down takes 0.08.
  const double units = (maskScaleAt(target) - _mask->scaleY()) * Textures::SquareMask->Height();
  if (std::abs(units) < Negligible) return onDone();
  const double seconds = std::abs(units) / (units > 0 ? unitsPerSecond : unitsPerSecond * FallFactor);
  _isMoving = true;
  _motion = HoleEaser::ease(_mask, seconds, GenericEaser::LINEAR, [gauge = self(this), onDone] {
              // Cleared before the callback, which may ask `isMoving` or start the next motion.
              gauge->_isMoving = false;
              onDone();
            })->addProp("scaleY", _mask->scaleY(), maskScaleAt(target));
}

void StreakGauge::finishMotion() {
  const auto motion = _motion.lock();
  // The flag goes down before `stop`, because the callback may raise it for a new motion. It also
  // goes down if the easer has already gone, so a loop on `isMoving` can end.
  if (std::exchange(_isMoving, false) && motion) motion->stop();
}

// The lightning.

void StreakGauge::startLightning() {
  _lightning->visible = true;
  if (_sparks) _sparks->start(VortEmitter::Endless, false);
  HoleTime::frameListen(bind(&StreakGauge::onLightningUpdate));
}

void StreakGauge::stopLightning() {
  _lightning->visible = false;
  if (_sparks) _sparks->stop();
  HoleTime::stopFrameListen(bind(&StreakGauge::onLightningUpdate));
}

void StreakGauge::onLightningUpdate(UpdateEvent& event) {
  // Follows the edge of the colour: y is 0 at level 0.5 and -64, the top of the card, at level 1.
  _lightning->setY(CardHeight * (0.5 - level()));
  if (_sparks) _sparks->emitterY = _lightning->y();
  _secondsToNextZap -= event.UpdateIdealDelta;
  if (_secondsToNextZap <= 0) showNextZap();
}

void StreakGauge::showNextZap() {
  constexpr double ShortestSeconds = 0.01, LongestSeconds = 0.03, LargestTilt = 3, EmptyScale = 0.2;
  _secondsToNextZap = Util::randRange(ShortestSeconds, LongestSeconds);
  _zaps[_zap]->visible = false;
  // The bolts take turns, one visible at a time, and start over after the last.
  _zap = (_zap + 1) % _zaps.size();
  VortImage& zap = *_zaps[_zap];
  zap.visible = true;
  if (Util::randUint(2) == 0) zap.setScaleX(-zap.scaleX());
  zap.setRotation(Util::randSpread(LargestTilt));
  // The bolts flatten as the gauge empties: at level 0.5 their height is 0.6 of the full one.
  _lightning->setScaleY(std::lerp(EmptyScale, 1.0, level()));
}

// The pylons.

void StreakGauge::startGlow() {
  _glowGoesOn = true;
  // A pulse that still runs goes on to the next by itself, so a second chain must not start. This
  // also revives a glow that `letGlowEnd` was about to end.
  if (!std::exchange(_isGlowing, true)) pulseGlow();
}

void StreakGauge::pulseGlow() {
  constexpr double PulseSeconds = 1.1;
  const auto pulse =
      HoleEaser::ease(_glow, PulseSeconds, GenericEaser::WAVE, bind(&StreakGauge::onGlowPulsed));
  pulse->Reset = true;
  _glowPulse = pulse->addProp("alpha", 0, 1);
}

void StreakGauge::onGlowPulsed() {
  // Off the stage the chain breaks, and a later `startGlow` can begin a new one.
  _isGlowing = _glowGoesOn && onStage();
  if (_isGlowing) pulseGlow();
}

void StreakGauge::stopGlow() {
  if (const auto pulse = _glowPulse.lock()) pulse->terminate();
  // The terminated pulse doesn't reach `onGlowPulsed`, so the flags have to be cleared here.
  _isGlowing = _glowGoesOn = false;
  _glow->setAlpha(0);
}

void StreakGauge::burst() {
  constexpr double TimeToSecondPylon = 0.1, BombScale = 0.75;
  burstAtPylon(LeftPylon.x);
  // The callback holds the gauge, so it still exists when the second pylon bursts 0.1 seconds
  // later.
  HoleTime::callAfter([gauge = self(this)] { gauge->burstAtPylon(RightPylon.x); }, TimeToSecondPylon);
  Sparks::burst(*this, {0, GaugeBurstY}, GaugeBurstSeconds, Particles::BombConfig,
                {.scale = BombScale, .below = _greyCard.get()});
}

void StreakGauge::burstAtPylon(double x) {
  constexpr double Scale = 0.5;
  Sparks::burst(*this, {x, GaugeBurstY}, GaugeBurstSeconds, Particles::BullseyeCardDebrisConfig,
                {.scale = Scale});
}
