/*
 * Throws the played card as a spinning horseshoe along arcs from one open card to the next.
 * flyTo() fixes a flight, move() places the card on it by the time passed, and late in the flight
 * update() looks for a card below and hits it. That leads to another target or off the screen, and
 * leaving the bounds ends it. One count in the board's PowerupPauser is held from go() to stop().
 */
#include "game/hole/powerups/LuckyBounce.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/powerups/Powerups.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"

namespace {

constexpr double HorseshoeGravity = 0.0055;  // units per square millisecond

}  // namespace

void LuckyBounce::go() {
  _board->PowerupPauser->increment();
  SoundEffects::play(SoundEffects::Bounce);
  startUpdates();
  _remainingBounces = Util::randRangeInt(GameSettings::LuckyBounceMin, GameSettings::LuckyBounceMax);
  _stickyCardCount = drawStickyCount();
  _board->StageEffects->addChild(_card);
  translateToRandomBoardCard();
  _card->setHorseshoe(true);
}

// The three chances are weights, since the draw runs over their sum. With weights of 5, 3 and 2,
// say, a draw of 6 is past the first 5 but below 8, and gives 2.
int LuckyBounce::drawStickyCount() {
  if (Util::randNumber(1) >= GameSettings::LUCKY_STICKY_CARD_CHANCE) return 0;
  const double one = GameSettings::LUCKY_STICKY_CHANCE_1, two = GameSettings::LUCKY_STICKY_CHANCE_2;
  const double drawn = Util::randNumber(one + two + GameSettings::LUCKY_STICKY_CHANCE_3);
  return drawn < one ? 1 : drawn < one + two ? 2 : 3;
}

void LuckyBounce::translateToRandomBoardCard() {
  constexpr double FullTurn = 360;
  _hitDetectActive = true;
  _rotationAmount = Util::randRange(FullTurn, 2 * FullTurn);
  std::vector<Card> targets = tableau();
  std::erase_if(targets, [&](const Card& card) { return !isOpen(*card); });
  if (targets.empty()) return translateOffScreen();
  const Card& target = targets[Util::randUint(static_cast<std::uint32_t>(targets.size()))];
  _travellingToBoardCard = true;
  flyTo({target->x(), target->y()});
}

// To the far side.
void LuckyBounce::translateOffScreen() {
  constexpr int DurationMs = 1000;
  // The end lies 400 outside the visible width, past the margin of 200 in isOutOfBounds(), so this
  // flight is sure to reach stop().
  constexpr double Beyond = 400, EndY = 0.8 * AppBase::ScreenHeight;
  const bool goesLeft = _card->x() > AppBase::ScreenWidth / 2.0;
  _flyDurationMs = DurationMs;
  flyTo({AppBase::VisibleOffset + (goesLeft ? -Beyond : AppBase::VisibleWidth + Beyond), EndY});
}

// Finds the starting velocity that brings the card to the end point after _flyDurationMs, with
// gravity's share taken off the vertical part. A level flight of 600 ms starts at -0.00275 * 600 =
// -1.65 units a millisecond, and is 247.5 units up after 300 ms.
void LuckyBounce::flyTo(Point end) {
  const double duration = _flyDurationMs;
  _timePassedMs = 0;
  _start = {_card->x(), _card->y()};
  _velocity = {(end.x - _start.x) / duration,
               (end.y - _start.y) / duration - HorseshoeGravity / 2 * duration};
  _rotationDirection = end.x > _start.x ? 1 : -1;
}

void LuckyBounce::update(double seconds) {
  constexpr double LandsFrom = 0.8;  // of the flight
  if (_board->GameOver || _board->InLeewayPeriod) return stop();
  _timePassedMs += static_cast<int>(seconds * 1000);
  move();
  if (isOutOfBounds()) return stop();
  // Hits count only in the last fifth of a flight, from 481 ms on when it takes 600, so the
  // horseshoe passes over the cards on its way.
  if (!_travellingToBoardCard || !_hitDetectActive || _timePassedMs <= LandsFrom * _flyDurationMs) return;
  const Card card = cardBelow();
  if (!card) return;

  const bool hasDiscard = _board->CurrentDiscard != nullptr;  // asked first: rough takes it for a frame
  hitCard(card);
  // A locked card, or one that refuses, costs a bounce too. If the bounces are used up while
  // sticky cards are still due, no new flight is set and the horseshoe falls on along its arc.
  if (--_remainingBounces > 0 && hasDiscard) {
    translateToRandomBoardCard();
  } else if (_stickyCardCount == 0) {
    translateOffScreen();
  }
}

// Works from the start of the flight and not from the last frame, so small errors don't add up.
// The size peaks halfway, at 1.5 on the way to a card and at 3 without one.
void LuckyBounce::move() {
  constexpr double Swell = 0.5, SwellWithoutCards = 2;
  const double ms = _timePassedMs, progress = ms / _flyDurationMs;
  const double scale = 1 + (_travellingToBoardCard ? Swell : SwellWithoutCards) * std::sin(M_PI * progress);
  _card->setX(_start.x + _velocity.x * ms);
  _card->setY(_start.y + _velocity.y * ms + HorseshoeGravity / 2 * ms * ms);
  _card->setRotation(progress * _rotationAmount * _rotationDirection);
  _card->setScaleX(scale);
  _card->setScaleY(scale);
}

bool LuckyBounce::isOutOfBounds() const {
  constexpr double Margin = 200;
  const double fromLeft = _card->x() - AppBase::VisibleOffset;
  return fromLeft < -Margin || fromLeft > AppBase::VisibleWidth + Margin || _card->y() < -Margin ||
         _card->y() > AppBase::ScreenHeight + Margin;
}

// Any open card will do: the one that it aimed at may be gone.
Critter::Card LuckyBounce::cardBelow() const {
  const std::vector<Card> cards = tableau();
  // Searches from the back, which takes later cards as lying on top. The reach is a square around
  // the horseshoe, not a circle.
  const auto topmost = std::find_if(cards.rbegin(), cards.rend(), [&](const Card& card) {
    return isOpen(*card) && std::abs(card->x() - _card->x()) < GameSettings::LuckyRadius &&
           std::abs(card->y() - _card->y()) < GameSettings::LuckyRadius;
  });
  return topmost == cards.rend() ? nullptr : *topmost;
}

// Unlike the other critters it pays for rough, as the player does.
void LuckyBounce::hitCard(const Card& card) {
  constexpr double BurstSeconds = 0.2;
  if (card->isLocked()) return;
  const bool sticks = !card->isCritter() && _stickyCardCount > 0 && _remainingBounces <= 1;
  // On a refusal hits stay switched on, so a card can be struck again if the flight goes on.
  if (!Hazard::playHazard(card)) return;
  // One successful hit a flight: translateToRandomBoardCard() switches detection on again.
  _hitDetectActive = false;
  SoundEffects::play(SoundEffects::Bounce);
  if (sticks) {
    --_stickyCardCount;
    Hazard::removeHazard(card, false);
    card->turnIntoCritter(CritterKind::BONUS_LUCKYBOUNCE);
  } else {
    if (clear(card) == Hit::Cleared) SpinArc::spinArcRandom(card, _board);
    ++_board->Minilog.NumCardsClearedByLucky;
  }
  Sparks::burst(*_board->StageEffects, {card->x(), card->y()}, BurstSeconds, Particles::LuckyConfig);
}

void LuckyBounce::stop() {
  stopUpdates();
  _card->setHorseshoe(false);
  _card->removeFromParent();
  // Comes last because it may run waiting callbacks at once, and they should find the card gone
  // from the stage.
  _board->PowerupPauser->decrement();
}
