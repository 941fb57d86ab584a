#include "game/hole/hazards/RoughKnockBack.h"

#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hazards/HazardBursts.h"
#include "game/kit/assets/SoundEffects.h"
#include "renderer/elements/VortEmitter.h"

namespace {

constexpr double SwingSeconds = 0.5;  // until the blade is over the rough card
constexpr double ScreenMiddle = AppBase::ScreenWidth / 2.0;

}  // namespace

// A copy flies: the card itself may still be on its way to the pile.
void RoughKnockBack::start(PlayBoard& board, const Card& rough) {
  const Card knocked = board.knockOffDiscard();
  const Card copy = knocked ? make<GameCard>(knocked->Value, knocked->Suit) : GameCard::getRandomCard();
  copy->removeGlow();
  const auto blade = board.CardEffects->addChild(make<VortElementContainer>());
  blade->setX(FlawlessMode::isSuperFlawless() ? PlayBoard::DOUBLEDISCARD2_X : PlayBoard::DISCARD_X);
  blade->setY(PlayBoard::DECK_Y);
  blade->addChild(copy);
  make<RoughKnockBack>(blade, copy, rough);
}

RoughKnockBack::RoughKnockBack(Blade blade, Card card, Card rough)
    : _blade(std::move(blade)),
      _card(std::move(card)),
      _rough(std::move(rough)),
      _start{_blade->x(), _blade->y()},
      _target{_rough->x(), _rough->y()},
      _side(_target.x < ScreenMiddle ? -1 : 1) {}

void RoughKnockBack::setUp() {
  HoleTime::frameListen(bind(&RoughKnockBack::onFrameUpdate));
}

// It flies on when the rough card has gone, shot by a Bullseye say: the player sees where the discard went.
void RoughKnockBack::onFrameUpdate(UpdateEvent& event) {
  _seconds += event.UpdateIdealDelta;
  if (!_blade->onStage() || isOutOfSight()) {
    _blade->removeFromParent();
    return HoleTime::stopFrameListen(bind(&RoughKnockBack::onFrameUpdate));
  }
  fly();
  mow();
}

void RoughKnockBack::fly() {
  constexpr double Speed = 1500, WhirlDegreesPerSecond = 4320, Lying = 90;
  constexpr double Flat = 0.4, FlatAtSeconds = 0.25, FlatteningSeconds = 0.3;
  Point place{_target.x - _side * Speed * (_seconds - SwingSeconds), _target.y};
  double rotation = Lying;
  if (_seconds <= SwingSeconds) {
    const double edge = ScreenMiddle + _side * ScreenMiddle;
    place = Util::bezier4(_start, {edge, _start.y}, {edge, _target.y}, _target, _seconds / SwingSeconds);
    rotation += std::atan2(place.y - _target.y, place.x - _target.x) * Util::RadianToDegree;
  }
  _blade->setX(place.x);
  _blade->setY(place.y);
  _blade->setRotation(rotation);
  _blade->setScaleX(_seconds < FlatteningSeconds ? Flat + (1 - Flat) * (1 - _seconds / FlatAtSeconds) : Flat);
  _card->setRotation(_side * WhirlDegreesPerSecond * _seconds);
}

// The clippings fly from one side of the card to the other, with the blade.
void RoughKnockBack::mow() {
  constexpr double CutSeconds = 0.1, CutSpeed = 360;  // before and after the card's middle
  const double toMiddle = SwingSeconds - _seconds;
  if (std::abs(toMiddle) > CutSeconds) return;
  if (!_rough->IsPlayed && !std::exchange(_hasMown, true)) {
    _clippings = HazardBursts::startRoughAnimation(_rough);
    SoundEffects::play(SoundEffects::PowerupAntihazardRough);
  }
  if (const auto clippings = _clippings.lock()) clippings->emitterX = toMiddle * CutSpeed * _side;
}

bool RoughKnockBack::isOutOfSight() const {
  constexpr double Margin = 100;
  const double fromLeft = _blade->x() - AppBase::VisibleOffset;
  return fromLeft < -Margin || fromLeft > AppBase::VisibleWidth + Margin;
}
