/*
 * Sets off a blast at the card's place: sparks, a picture that swells and fades, and a sound,
 * after which the card is removed. The harm is done apart from the show, by frame updates that
 * widen a circle and sweep up the cards that reaches() finds inside it.
 */
#include "game/hole/powerups/CardBomb.h"

#include "framework/Util.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

void CardBomb::go() {
  constexpr double BurstSeconds = 0.3, BurstScale = 2.2;  // so that the fire goes as far as the blast
  _centre = {_card->x(), _card->y()};
  for (const Card& below : _card->Covering) spareCardsUnder(*below);
  Sparks::burst(*_board->StageEffects, _centre, BurstSeconds, Particles::BombConfig,
                {.texture = Particles::BombTexture, .scale = BurstScale});
  flash();
  SoundEffects::play(SoundEffects::Explosion);
  _card->removeFromParent();
  startUpdates();
}

void CardBomb::flash() const {
  constexpr double Small = 0.8, Large = 3, GrowSeconds = 0.15, FadeSeconds = 0.15;
  const auto picture = Textures::Powerups->getTexture("blast");
  if (!picture) return;
  const auto blast = _board->StageEffects->addImage(picture, _centre.x, _centre.y, Small, Small);
  blast->center();
  // The fade starts when the growth ends, so the picture lasts 0.15 + 0.15 = 0.3 seconds, as long
  // as the sparks' BurstSeconds.
  HoleEaser::scaleTo(blast, Large, Large, GrowSeconds, GenericEaser::DEACCEL,
                     [blast] { HoleEaser::fadeOut(blast, FadeSeconds, nullptr, true); });
}

void CardBomb::update(double seconds) {
  constexpr double Velocity = 1060;
  // A frame of 1/60 second adds about 17.7 units. The sweep comes before the test, so the last one
  // goes slightly beyond BombRadius.
  _radius += Velocity * seconds;
  _board->Minilog.NumCardsClearedByExplosiveShot += sweep(_centre.x);
  if (_radius > GameSettings::BombRadius) stopUpdates();
}

// Measured to the card's centre: a card whose edge alone is inside the circle isn't reached yet.
bool CardBomb::reaches(const GameCard& card) const {
  return Util::getDistance(_centre, {card.x(), card.y()}) <= _radius;
}
