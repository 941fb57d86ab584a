/*
 * Runs a ball and a worm across the screen at the played card's height, while the inherited
 * sweep() takes the open cards behind the ball. go() picks a direction, builds the pair out of
 * sight and starts the updates after a delay. update() moves both, sweeps, and arranges for stop()
 * once the far end is passed.
 */
#include "game/hole/powerups/WormBurner.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/Powerups.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortMovie.h"

namespace {

constexpr double RowMiddle = AppBase::ScreenWidth / 2.0;

// From the middle of the screen to where the ball starts and ends: out of sight, on the widest display too.
double halfOfChase() {
  constexpr double ScreenMargin = 400, FlameLength = 225;
  // A visible offset of -200 makes the second value 225 + 200 = 425, which then outweighs the
  // margin of 400.
  return RowMiddle + std::max(ScreenMargin, FlameLength - AppBase::VisibleOffset);
}

}  // namespace

void WormBurner::go() {
  constexpr double TimeToRun = 0.25, TimeToVoice = 0.5, TimeToRoar = 0.8;
  _direction = Util::randNumber(1) < 0.5 ? -1 : 1;
  buildChase();
  // Counted at once and not when the run begins, so that nothing waiting for the critters slips in
  // during the delay.
  _board->PowerupPauser->increment();
  HoleTime::callAfter(bind(&WormBurner::startUpdates), TimeToRun);
  playAfter(Util::randNumber(1) < 0.5 ? SoundEffects::WormBurnPobbinA : SoundEffects::WormBurnPobbinB,
            TimeToVoice);
  playAfter(SoundEffects::WormburnStart, TimeToRoar);
  tossCard();
}

// The ball is drawn flying up, the worm crawling left.
void WormBurner::buildChase() {
  constexpr double BallPivot = 45, BallScale = 1.5, QuarterTurn = 90, WormAhead = 200, WormY = -65;
  _chase = _board->StageEffects->addChild(make<VortElementContainer>());
  _chase->name = "wormburner";
  _chase->setX(RowMiddle - _direction * halfOfChase());
  _chase->setY(_card->y());
  if (!Textures::FlameBall) return;  // without its art it still sweeps

  const auto ball = _chase->addChild(make<VortMovie>(Textures::FlameBall));
  ball->setOffsetX(BallPivot);
  ball->setScaleX(BallScale);
  ball->setScaleY(BallScale);
  // Running right turns the ball by 90 degrees and mirrors the worm with a scale of -1; running
  // left turns it by -90 and leaves the worm as drawn.
  ball->setRotation(_direction * QuarterTurn);
  const auto worm = _chase->addChild(make<VortMovie>(Textures::WormCrawl));
  worm->setX(_direction * WormAhead);
  worm->setY(WormY);
  worm->setScaleX(-_direction);
}

void WormBurner::update(double seconds) {
  constexpr double Velocity = 1000;
  _chase->setX(_chase->x() + _direction * Velocity * seconds);
  _board->Minilog.NumCardsClearedByWorm += sweep(_chase->x());
  // The factor makes progress positive either way: it grows from -halfOfChase() at the start to
  // +halfOfChase() at the end.
  if (_direction * (_chase->x() - RowMiddle) <= halfOfChase()) return;
  stopUpdates();
  HoleTime::callAfter(bind(&WormBurner::stop), HoleTime::FrameTime);
}

// Covers the row behind the ball, not just the latest step. Running right with the ball at 500, a
// card at 480 is in reach and one at 520 is not yet; running left it is the other way round.
bool WormBurner::reaches(const GameCard& card) const {
  return std::abs(card.y() - _chase->y()) <= GameSettings::WormRadius &&
         _direction * (card.x() - _chase->x()) <= 0;
}

void WormBurner::stop() {
  _chase->removeFromParent();
  _board->PowerupPauser->decrement();
}
