/*
 * Runs a mega power-up from start() to cleanup(): it darkens the background, hangs up lights,
 * hides the draw pile and makes the free cards swing at intervals. Cards come in through the
 * static sendCardToPinata(), which finds the running object, sends the card off along a curve and
 * counts it. When the count reaches its limit, stop() brings the draw pile back and completes the
 * power-up. The _isActive flag marks the time in between.
 */
#include "game/hole/powerups/CardsGoneWild.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/Background.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Dance.h"
#include "game/kit/effects/Sparks.h"

std::shared_ptr<CardsGoneWild> CardsGoneWild::running() {
  // The cast gives null when the current power-up is of another kind or there is none.
  const auto wild = std::dynamic_pointer_cast<CardsGoneWild>(MegaPowerup::getPowerUp());
  return wild && wild->_isActive ? wild : nullptr;
}

bool CardsGoneWild::isActive() {
  return running() != nullptr;
}

void CardsGoneWild::start(double /*powerLevel*/, bool /*inPreview*/) {
  constexpr Point DiscoBall{512, 96};
  SoundEffects::play(SoundEffects::CardsGoneWild);
  MegaPowerup::setCurrentlyActive(true);
  _isActive = true;
  dance();
  // The lights may be null; the power-up then runs without them, and cleanup() tests for it.
  if ((_discoLights = Sparks::make(Particles::DiscoLightsConfig, Particles::DiscoLightsTexture, true))) {
    _discoLights->setX(DiscoBall.x);
    _discoLights->setY(DiscoBall.y);
    Board.CardStage->addChild(_discoLights)->start(VortEmitter::Endless, false);
  }
  if (Background::Singleton) Background::Singleton->darken();
  Board.hideDrawPile(true);
}

// One swing of every free card.
void CardsGoneWild::dance() {
  constexpr int Degrees = 12;
  // Booked before the test for dealing, so that the dance goes on after a deal. It renews itself
  // without end until cleanup() cancels it.
  HoleTime::callAfter(bind(&CardsGoneWild::dance), Dance::DANCE_TIME + Dance::TIME_BETWEEN_DANCE);
  if (Board.isDealing()) return;
  for (const auto& card : Board.ClickableCards) {
    HoleTime::own(Dance::dance(card, Util::randUint(2) == 0 ? Degrees : -Degrees, Dance::DANCE_TIME));
  }
}

void CardsGoneWild::sendCardToPinata(const std::shared_ptr<GameCard>& card) {
  const auto wild = running();
  if (!wild) return;
  wild->fly(card);
  // The local shared pointer keeps the object alive while it stops itself.
  if (++wild->_cardsCleared >= GameSettings::NumCardsClearedByCGW) wild->stop();
}

void CardsGoneWild::fly(const std::shared_ptr<GameCard>& card) {
  constexpr Point Pinata{512, 200}, Dip{512, 700};
  constexpr double Seconds = 0.5, Scale = 0.5, Spin = 1024;
  Board.StageEffects->addChild(card);
  HoleEaser::scaleTo(card, Scale, Scale, Seconds, GenericEaser::ACCEL);
  HoleEaser::rotateTo(card, card->x() < Pinata.x ? Spin : -Spin, Seconds, GenericEaser::ACCELDEACCEL);
  HoleEaser::fadeOut(card, Seconds, nullptr, true);
  // The dip serves as both inner points of the curve, so the card first swoops down and then rises
  // to the end point.
  HoleTime::own(make<BezierTranslate>(card, Point{card->x(), card->y()}, Dip, Dip, Pinata, Seconds,
                                      GenericEaser::ACCELDEACCEL));
}

void CardsGoneWild::stop() {
  if (!_isActive) return;
  SoundEffects::play(SoundEffects::CardsGoneWildEnd);
  // Once the game is over the draw pile stays hidden.
  if (!Board.GameOver) Board.hideDrawPile(false);
  complete();
}

void CardsGoneWild::cleanup() {
  // Clears the flag and tests its old value in one go, so a second call does nothing and the
  // background is undarkened once per start.
  if (!std::exchange(_isActive, false)) return;
  HoleTime::cancelCall(bind(&CardsGoneWild::dance));
  if (Background::Singleton) Background::Singleton->undarken();
  if (_discoLights) _discoLights->removeFromParent();
}
