/*
 * Shows the length of a streak on two tilted card backs beside the letters and, for a fill, the
 * points it brings. A fill runs as a chain in which each step starts the next: the letters drop
 * in, the points bounce in, rest, then fly to the score as a trail of sparks, and the placard
 * gives way when the trail ends. Other streaks leave by a single timer. Only the display happens
 * here; the score is not changed.
 */
#include "game/hole/modes/GameBoardEffectSuperStreakPlacard.h"

#include <string>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/effects/BezierTranslate.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

GameBoardEffectSuperStreakPlacard::GameBoardEffectSuperStreakPlacard(PlayBoard& board, int streak,
                                                                     bool isFill)
    : GameBoardEffectPlacard(board, PlacardImages::SuperStreak), _streak(streak), _isFill(isFill) {}

void GameBoardEffectSuperStreakPlacard::setUp() {
  constexpr double CardScale = 0.32, TextScale = 0.7;
  GameBoardEffectPlacard::setUp();
  // Cards and text are made before arrange(), which needs the width of both to find the common
  // scale.
  const auto cards = addCardBacks();
  if (_isFill) addPointsText();

  const double toUnits = CardScale * DevicePlatform::current().cardPDAdjust();
  const double width = CardImages::CardBackTexture->Width() * toUnits;
  // Without a fill the line has width 0, and arrange() then adds no gap for it either.
  const Arrangement places = arrange(width, _isFill ? _cardBonus->textWidth() * TextScale : 0);
  cards->setScaleX(toUnits * places.scale);
  cards->setScaleY(toUnits * places.scale);
  // The cards turn about the middle of their lower edge and lean left from there, so that point
  // goes to the right end of the room kept for them.
  cards->setX(places.left + width * places.scale);
  cards->setY(CardImages::CardBackTexture->Height() * cards->scaleY() / 2);
  if (!_isFill) return;
  _textScale = TextScale * places.scale;
  _cardBonus->setX(places.line.x);
  _cardBonus->setY(places.line.y);
}

// Left of the letters.
std::shared_ptr<VortElementContainer> GameBoardEffectSuperStreakPlacard::addCardBacks() {
  constexpr double Tilt = -20, NumberSize = 84, Outline = 14;
  constexpr Point LowerCard{5, 25};
  const auto& back = CardImages::CardBackTexture;
  const double width = back->Width(), height = back->Height();

  // At index 0 the cards lie behind the letters, which the base class has already added.
  const auto cards = addChildAt(make<VortElementContainer>(), 0);
  cards->setRotation(Tilt);
  // A braced list is evaluated from left to right, so the shifted card is added first and lies
  // underneath.
  for (const auto& card :
       {cards->addImage(back, LowerCard.x, LowerCard.y, 1, 1, Tilt), cards->addImage(back)}) {
    card->setOffsetX(width / 2);
    card->setOffsetY(height);
  }

  const auto format = TextStyles::getTextFormat(TextStyles::IVORY_OUTLINE, NumberSize, TextAlign::Center);
  const auto number = cards->addChild(make<VortTextRendered>(
      static_cast<int>(2 * width), static_cast<int>(height), std::to_string(_streak), format));
  // A broad outline: the number stands on the emblem of the back.
  number->setFilters({GlowFilter{.color = 0x4A210B, .blurX = Outline, .blurY = Outline, .strength = 10}});
  number->center();
  // The foot of the upper card is at the container's origin: for a card 200 high its middle is at
  // -100.
  number->setY(-height / 2);
  return cards;
}

void GameBoardEffectSuperStreakPlacard::addPointsText() {
  constexpr int Width = 300, Height = 110;
  const TextFormat format{
      .font = TextStyles::EMBEDDED_FONT_GAME, .size = 40, .color = 0xFF9900, .align = TextAlign::Center};
  const std::string points = std::to_string(GreatShotMeter::streakToPoints(_streak));
  _cardBonus = addChild(make<VortTextRendered>(
      Width, Height, LocalizedStrings::fill(L["SUPER_STREAK_BONUS"], {{"%points%", points}}), format));
  _cardBonus->setFilters(
      {BevelFilter{.distance = 3,
                   .angle = 90,
                   .highlightColor = 0xFEFB60,
                   .shadowColor = 0xFFCC00,
                   .blurX = 3,
                   .blurY = 3,
                   .strength = 2},
       GlowFilter{.color = 0x970101, .alpha = 0.85, .blurX = 5, .blurY = 5, .strength = 10},
       DropShadowFilter{.distance = 4, .alpha = 0.6, .blurX = 3, .blurY = 3}});
  _cardBonus->center();
  // Laid out with the rest but kept clear until showPoints() fades it in.
  _cardBonus->setAlpha(0);
}

void GameBoardEffectSuperStreakPlacard::show() {
  if (_isFill) {
    // The points wait until the letters have landed.
    HoleTime::callAfter(bind(&GameBoardEffectSuperStreakPlacard::showPoints), SHOW_TIME);
  } else {
    // Half a second of dropping in and 1.5 seconds on screen: the placard gives way 2 seconds
    // after its start.
    HoleTime::callAfter(bind(&GameBoardEffectSuperStreakPlacard::giveWay), SHOW_TIME + PlacardOnScreenTime);
  }
  GameBoardEffectPlacard::show();
}

void GameBoardEffectSuperStreakPlacard::bypassDisplay() {
  // A refused streak without a fill has nothing to send. With one, show() still sets the timer
  // that begins the chain of the points, and hide() does not cancel it.
  if (_isFill) GameBoardEffectPlacard::bypassDisplay();
}

void GameBoardEffectSuperStreakPlacard::showPoints() {
  // The fade takes about 0.27 of the 0.4 seconds, so the text is solid before the bounce ends.
  // With a fitted scale of 0.7 it grows from 0.42.
  constexpr double BounceSeconds = 0.4, FadeSeconds = BounceSeconds * 2 / 3, StartShare = 0.6;
  HoleEaser::fadeIn(_cardBonus, FadeSeconds);
  HoleEaser::ease(_cardBonus, BounceSeconds, GenericEaser::BOUNCE,
                  bind(&GameBoardEffectSuperStreakPlacard::pointsShown))
      ->addProp("scaleX", StartShare * _textScale, _textScale)
      ->addProp("scaleY", StartShare * _textScale, _textScale);
}

void GameBoardEffectSuperStreakPlacard::pointsShown() {
  HoleTime::callAfter(bind(&GameBoardEffectSuperStreakPlacard::flyPointsToScore), PlacardOnScreenTime / 2);
}

void GameBoardEffectSuperStreakPlacard::flyPointsToScore() {
  constexpr double FadeSeconds = 0.3, FlightSeconds = 0.5, Sag = 200;
  HoleEaser::fadeOut(_cardBonus, FadeSeconds);
  SoundEffects::play(SoundEffects::GreatShotStreakEnd);

  VortElementContainer& layer = *Board.StageEffects;
  // show() puts the placard directly on this layer, so its own transform is enough to give the
  // start in the layer's coordinates.
  const Point start = localTransform().apply({_cardBonus->x(), _cardBonus->y()});
  const Point target = layer.globalToLocal(Board.NewHUD->scorePlace());
  // The bends lie at one and two thirds of the way, 200 units lower: a flight from x 300 to 600
  // bends at 400 and 500.
  const double third = (target.x - start.x) / 3;
  // Has no picture and joins no layer: it only carries the position that the trail follows and the
  // burst is placed at.
  _carrier = make<VortElement>();
  HoleTime::own(make<BezierTranslate>(
      _carrier, start, Point{start.x + third, start.y + Sag}, Point{target.x - third, target.y + Sag}, target,
      FlightSeconds, GenericEaser::ACCELDEACCEL, bind(&GameBoardEffectSuperStreakPlacard::pointsArrived)));
  if (const auto trail = Sparks::make(Particles::PlacardMultiplierTrailConfig)) {
    trail->follow(_carrier);
    // Runs without end until pointsArrived() stops it; the placard keeps its turn until then.
    layer.addChild(trail)->start(VortEmitter::Endless, true,
                                 bind(&GameBoardEffectSuperStreakPlacard::giveWay));
    _trail = trail;
  }
}

void GameBoardEffectSuperStreakPlacard::pointsArrived() {
  constexpr double BurstSeconds = 0.2;
  Sparks::burst(*Board.StageEffects, {_carrier->x(), _carrier->y()}, BurstSeconds,
                Particles::FireworksConfig);
  const auto trail = _trail.lock();
  // With no trail there is no callback to give way, so the placard has to be hidden from here or
  // it would keep its turn.
  trail ? trail->stop() : hide();
}
