/*
 * Sends the chosen card through a chain of tweens: a kick, a swing to the other side, and a fall
 * off the screen, after which it is played. A pause follows the kick and the swing. The card may
 * be played by something else meanwhile, so the later steps check IsPlayed, and each way out ends
 * in hide().
 */
#include "game/hole/powerups/premium/Bullseye.h"

#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"

Bullseye::Bullseye(PlayBoard& board) : TargetedPowerup(board, PremiumItems::ITEMID_BULLSEYE) {}

bool Bullseye::isTarget(const GameCard& card) const {
  return card.Clickable;
}

void Bullseye::actOnCard() {
  constexpr double BULLET_SHOOT_ROTATION = 40, KickSeconds = 0.1;
  SoundEffects::play(SoundEffects::PowerupBullseye);
  board().StageEffects->addChild(Chosen);
  addBulletHole();
  // The kick goes on in the direction the card already leans; an upright card turns by +40.
  const double kick = Chosen->rotation() < 0 ? -BULLET_SHOOT_ROTATION : BULLET_SHOOT_ROTATION;
  HoleEaser::rotateTo(Chosen, Chosen->rotation() + kick, KickSeconds, GenericEaser::POWERIN,
                      afterAWhile(bind(&Bullseye::settle)));
}

void Bullseye::addBulletHole() {
  constexpr double BULLET_OFFSET_X = 15, BULLET_OFFSET_Y = 35, DebrisSeconds = 0.1, SmokeSeconds = 0.5;
  const Point hole{Util::randRange(-BULLET_OFFSET_X, 0), Util::randRange(-BULLET_OFFSET_Y, BULLET_OFFSET_Y)};
  Chosen->addImage(hudPicture("BulletHole"), hole.x, hole.y, 1, 1, 0, true, false, true);
  const Point place{Chosen->x() + hole.x, Chosen->y() + hole.y};
  Sparks::burst(*board().StageEffects, place, DebrisSeconds, Particles::BullseyeCardDebrisConfig);
  Sparks::burst(*board().StageEffects, place, SmokeSeconds, Particles::BullseyeSmokeConfig);
}

Callback<> Bullseye::afterAWhile(const Callback<>& step) const {
  constexpr double Seconds = 0.3;
  return [step] { HoleTime::callAfter(step, Seconds); };
}

void Bullseye::settle() {
  constexpr double Tilt = 10, MAX_SETTLE_ROTATION = 60, MAX_SETTLE_TIME = 0.9;
  // It comes to rest tilted to the side opposite the kick.
  _settleRotation = Chosen->rotation() > 0 ? -Tilt : Tilt;
  // The time grows with the angle: a card kicked from 0 to 40 swings to -10, which is 50 degrees,
  // in 50 / 60 * 0.9 = 0.75 seconds.
  const double seconds =
      std::abs(Chosen->rotation() - _settleRotation) / MAX_SETTLE_ROTATION * MAX_SETTLE_TIME;
  HoleEaser::rotateTo(Chosen, _settleRotation, seconds, GenericEaser::POWERINOUT,
                      afterAWhile(bind(&Bullseye::drop)));
}

void Bullseye::drop() {
  constexpr double Depth = AppBase::ScreenHeight + 150, MAX_CARD_DROP_TIME = 1.3;
  if (Chosen->IsPlayed) return hide();  // a critter has taken it
  // The time shrinks with the way left to fall: from y = 0 it takes 1.3 seconds, from half of
  // Depth 0.65.
  const double seconds = (1 - Chosen->y() / Depth) * MAX_CARD_DROP_TIME;
  HoleEaser::rotateTo(Chosen, -_settleRotation, seconds, GenericEaser::POWERINOUT);
  HoleEaser::translateTo(Chosen, Chosen->x(), Depth, seconds, std::make_shared<Power>(EasingFraction::IN, 3),
                         bind(&Bullseye::clearCard), true);
}

// Its points and the burst of its hazard show where it lay.
void Bullseye::clearCard() {
  // Checked again, as the card may have been played or the game may have ended during the fall.
  if (!Chosen->IsPlayed && !board().GameOver) {
    Chosen->setX(Chosen->getOriginalPlace().x);
    Chosen->setY(Chosen->getOriginalPlace().y);
    if (Chosen->hasHazard()) Hazard::playHazard(Chosen);
    board().helperPlayCard(Chosen);
  }
  hide();
}
