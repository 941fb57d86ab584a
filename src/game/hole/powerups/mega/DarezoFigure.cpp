/*
 * Builds the figure from pictures and moves it with frame listeners and easers. The containers are
 * nested so that motions add up: _shaken carries the whole figure, _gunArm turns about the
 * shoulder within it, and _bolt stretches from the muzzle within the arm. setUp() has to come
 * first, since the other methods use these pieces unchecked. startGear() and startZapper() add the
 * listeners that switchOff() removes.
 */
#include "game/hole/powerups/mega/DarezoFigure.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr Point Shoulder{5, -85};
constexpr Point Muzzle{-180, 30};    // in the arm, which points to the left
constexpr Point BoltRoot{594, 132};  // in the pictures of the bolt, which ends at their left edge

std::shared_ptr<VortImage> addPiece(VortElementContainer& parent, const std::string& name, Point place,
                                    Point pivot = {}) {
  const auto piece = parent.addImage(hudPicture(Textures::Megas, name), place.x, place.y);
  piece->setOffsetX(pivot.x);
  piece->setOffsetY(pivot.y);
  return piece;
}

}  // namespace

void DarezoFigure::setUp() {
  name = "darezo";
  interactive = false;
  _shaken = addChild(make<VortElementContainer>());
  addBody();
  addGunArm();
  showGlare(false);
}

void DarezoFigure::addBody() {
  constexpr Point Bulb{15, -225}, BodyPivot{68, 198};
  _gear = addPiece(*_shaken, "BackpackGear", {80, -74}, {24, 24});
  _bulbOff = addPiece(*_shaken, "BulbOff", Bulb);
  _bulbOn = addPiece(*_shaken, "BulbOn", Bulb);
  const auto legs = addPiece(*_shaken, "Darezo_legs", {-35, 60});
  legs->setOffsetY(legs->texture()->Width() / 2);
  addPiece(*_shaken, "Darezo_Buster0", {0, 0}, BodyPivot);
  _glare = addPiece(*_shaken, "Darezo_Glare", {3, 0}, BodyPivot);
}

void DarezoFigure::addGunArm() {
  _gunArm = _shaken->addChild(make<VortElementContainer>());
  _gunArm->setX(Shoulder.x);
  _gunArm->setY(Shoulder.y);
  _bolt = _gunArm->addChild(make<VortElementContainer>());
  _bolt->setX(Muzzle.x);
  _bolt->setY(Muzzle.y);
  // No length yet: the bolt shows only after stretchBolt() has given it some.
  _bolt->setScaleX(0);
  for (std::size_t i = 0; i < _zaps.size(); ++i) {
    // With its root as pivot, each picture sits at the muzzle and grows to the left when the bolt
    // is scaled.
    _zaps[i] = addPiece(*_bolt, "Zap" + std::to_string(i), {}, BoltRoot);
    _zaps[i]->visible = false;
  }
  addPiece(*_gunArm, "Darezo_Gun", {-167, -14});
}

// Gives null when no emitter could be made, which is why stretchBolt() tests _tipSparks.
std::shared_ptr<VortEmitter> DarezoFigure::addSparks(double x) {
  const auto sparks = Sparks::make(Particles::BeamConfig, Particles::BeamTexture);
  if (!sparks) return nullptr;
  sparks->setX(x);
  sparks->setY(Muzzle.y);
  _gunArm->addChild(sparks)->start(VortEmitter::Endless, false);
  return sparks;
}

void DarezoFigure::startGear() {
  HoleTime::frameListen(bind(&DarezoFigure::turnGear));
}

void DarezoFigure::turnGear() {
  constexpr int TurnMs = 1337;
  // The angle comes straight from the clock, so uneven frames don't slow the gear. At 2000 ms the
  // remainder is 663, which makes about 178.5 degrees.
  _gear->setRotation(360.0 * (Platform::the().clock->runTimeMs() % TurnMs) / TurnMs);
}

void DarezoFigure::startZapper() {
  constexpr double GunTipX = -170;
  addSparks(GunTipX);
  _tipSparks = addSparks(Muzzle.x);
  HoleTime::frameListen(bind(&DarezoFigure::flicker));
}

void DarezoFigure::flicker() {
  constexpr double ArmShake = 3, BodyShake = 2;
  // Five zaps but six steps: at step 5 no index matches, and the bolt is dark for one frame.
  for (std::size_t i = 0; i < _zaps.size(); ++i) _zaps[i]->visible = i == _shotFrame;
  _shotFrame = (_shotFrame + 1) % (_zaps.size() + 1);
  // Spread around the fixed shoulder and not around the last place, or the arm would wander off.
  _gunArm->setX(Shoulder.x + Util::randSpread(ArmShake));
  _gunArm->setY(Shoulder.y + Util::randSpread(ArmShake));
  _shaken->setX(Util::randSpread(BodyShake));
  _shaken->setY(Util::randSpread(BodyShake));
  showGlare(Platform::the().clock->runTimeMs() % 2 != 0);
}

void DarezoFigure::showGlare(bool glare) {
  _glare->visible = _bulbOn->visible = glare;
  _bulbOff->visible = !glare;
}

void DarezoFigure::switchOff() {
  // The listener is named by binding the same object and method as at the start.
  HoleTime::stopFrameListen(bind(&DarezoFigure::turnGear));
  HoleTime::stopFrameListen(bind(&DarezoFigure::flicker));
  _bolt->visible = false;
  // Only after flicker() is off, which would otherwise light the glare again.
  showGlare(false);
}

void DarezoFigure::stretchBolt(double length, double seconds) {
  // The pictures are 594 long at full scale, so a length of 297 gives 0.5. The sparks at the tip
  // hang in the arm and not in the bolt, and so need a move of their own with the same time and
  // easing.
  HoleEaser::scaleTo(_bolt, length / BoltRoot.x, 1, seconds, GenericEaser::ACCELDEACCEL);
  if (_tipSparks)
    HoleEaser::translateTo(_tipSparks, Muzzle.x - length, Muzzle.y, seconds, GenericEaser::ACCELDEACCEL);
}

// The barrel passes the shoulder at a distance: shoulder, target and the foot of that distance form a right
// triangle.
void DarezoFigure::aimAt(Point target, double seconds, const Callback<>& onAimed) {
  // The target comes in the parent's coordinates, while the shoulder is given in the figure's own.
  const Point local = localTransform().inverse().apply(target);
  const Point way{local.x - Shoulder.x, local.y - Shoulder.y};
  // The distance along the barrel's line. For a target 500 straight left of the shoulder it is
  // about 499.1, so the bolt is 319.1 long and the arm turns by about 3.4 degrees. The lower bound
  // of 0 keeps the root valid for a target closer than the barrel's offset of 30.
  const double reach = std::sqrt(std::max(0.0, way.x * way.x + way.y * way.y - Muzzle.y * Muzzle.y));
  const double degrees = (std::atan2(way.y, way.x) - std::atan2(Muzzle.y, -reach)) * Util::RadianToDegree;
  // A target nearer than the muzzle gets a bolt of no length, not a negative one.
  stretchBolt(std::max(0.0, reach + Muzzle.x), seconds);
  HoleEaser::ease(_gunArm, seconds, GenericEaser::ACCELDEACCEL, onAimed)
      ->addRotation(_gunArm->rotation(), degrees);
}
