/*
 * Runs the rampage as a chain of timed steps, each begun by the end of the one before: he rises,
 * stands, then aims and zaps until the count is used up, sinks away and reports completion.
 * `_state` only moves forward, and the callbacks of tweens and timers check it first, so one that
 * comes late does nothing. A preview takes the same path but idles in place of aiming until
 * endPreview clears the flag.
 */
#include "game/hole/powerups/mega/DarezoRampage.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/mega/DarezoFigure.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"

namespace {

constexpr double AimSeconds = 0.3;

void playTune() {
  Music::playInterlude(SoundEffects::getSound(SoundEffects::DarezoRampageMusic));
}

}  // namespace

void DarezoRampage::start(double /*powerLevel*/, bool inPreview) {
  constexpr double PreviewY = 610;  // he looks over the dialog of his item
  constexpr double RampageY = 788, Depth = 400, RiseSeconds = 0.5;
  constexpr double Lean = 30, LeanSeconds = 3.5;
  // One object makes one run: after cleanup it is Gone and cannot start again.
  if (_state != State::Made) return;
  _state = State::Rising;
  _previewing = inPreview;
  if (!inPreview) playTune();
  MegaPowerup::setCurrentlyActive(true);
  _cardsToZap = GameSettings::NumCardsClearedByRampage;

  addFigure();
  SoundEffects::play(SoundEffects::BlasterLoopStart);
  const double y = inPreview ? PreviewY : RampageY;
  // The lean lasts far longer than the rise and may still swing while he zaps, so leave() has to
  // end it too.
  _lean = HoleEaser::rotateTo(_figure, Lean, LeanSeconds, GenericEaser::ELASTIC);
  // He comes from 400 below his place: y runs from 1188 to 788 in a rampage, from 1010 to 610 in
  // the preview.
  _rise = HoleEaser::ease(_figure, RiseSeconds, GenericEaser::ACCELDEACCEL, bind(&DarezoRampage::onRisen))
              ->addProp("y", y + Depth, y);
}

// Over the flying cards, and behind the front of the piles' frame.
void DarezoRampage::addFigure() {
  constexpr double X = 874;
  VortElementContainer& stage = *Board.CardStage;
  _figure = stage.addChildAt(make<DarezoFigure>(), stage.getChildIndex(Board.CardEffects.get()) + 1);
  _figure->setX(X);
  _figure->startGear();
}

void DarezoRampage::onRisen() {
  constexpr double FirstBolt = 50, Swing = 50, SwingSeconds = 0.5;
  if (_state != State::Rising) return;
  _state = State::Standing;
  _figure->startZapper();
  _hum.play(SoundEffects::BlasterLoop);
  if (_previewing) return cycle();
  _figure->stretchBolt(FirstBolt, AimSeconds);
  HoleEaser::rotateTo(_figure->gunArm(), Swing, SwingSeconds, GenericEaser::ELASTIC,
                      bind(&DarezoRampage::cycle));
}

void DarezoRampage::endPreview() {
  constexpr double CrouchY = 708, CrouchSeconds = 0.2;
  if (!std::exchange(_previewing, false)) return;
  // Both tweens move his y, so the rise must end before the crouch begins. The preview flag is
  // already cleared here, so onRisen now takes the branch of the rampage.
  if (const auto rise = _rise.lock(); rise && _state == State::Rising) rise->terminate(true);
  _rise = HoleEaser::translateTo(_figure, _figure->x(), CrouchY, CrouchSeconds, GenericEaser::ACCELDEACCEL);
  playTune();
}

// Zapping. He plays only when the player could.

bool DarezoRampage::mayZap() const {
  return Board.Running && !Board.InLeewayPeriod && !FlawlessMode::getSuperFlawlessAnimating();
}

void DarezoRampage::cycle() {
  if (_state != State::Standing) return;
  const PlayBoard::CardList& cards = Board.ClickableCards;
  // Idling leaves the count as it is; cycle() comes back through the timer that idle() sets.
  if (_previewing || !mayZap() || cards.empty()) return idle();
  if (_cardsToZap <= 0) return leave();
  // Only the first round after idling restarts the tune and the loop that idle() had replaced.
  if (std::exchange(_idling, false)) {
    playTune();
    _hum.play(SoundEffects::BlasterLoop);
  }
  _target = cards[Util::randUint(static_cast<std::uint32_t>(cards.size()))];
  _figure->aimAt({_target->x(), _target->y()}, AimSeconds, bind(&DarezoRampage::onAimed));
}

void DarezoRampage::idle() {
  constexpr double RetrySeconds = 1;
  Music::breakInterlude();
  // The change of pose and hum is made once for each idle spell; the later retries only break the
  // interlude and set the next timer.
  if (!std::exchange(_idling, true)) {
    _hum.play(SoundEffects::BlasterIdleLoop);
    _figure->stretchBolt(0, AimSeconds);
    HoleEaser::rotateTo(_figure->gunArm(), 0, AimSeconds, GenericEaser::ACCELDEACCEL);
  }
  HoleTime::callAfter(bind(&DarezoRampage::cycle), RetrySeconds);
}

// The player may have been faster.
void DarezoRampage::onAimed() {
  if (_state != State::Standing) return;
  const auto card = std::exchange(_target, nullptr);
  // The card was picked 0.3 seconds ago and may since have been played or locked, or the board may
  // have halted. Then nothing is zapped, the count stays, and cycle() picks anew.
  const bool isThere = std::ranges::find(Board.ClickableCards, card) != Board.ClickableCards.end();
  if (isThere && !card->isLocked() && mayZap()) zap(card);
  _cardsToZap > 0 ? cycle() : leave();
}

void DarezoRampage::zap(const std::shared_ptr<GameCard>& card) {
  constexpr double PlasmaSeconds = 1;
  // The plasma is only decoration: without it the card is played all the same.
  if (const auto plasma = Sparks::make(Particles::PlasmaConfig)) {
    plasma->follow(card);
    Board.StageEffects->addChild(plasma)->start(PlasmaSeconds);
  }
  Board.playCard(card, false);
  --_cardsToZap;
}

// The end.

void DarezoRampage::stop() {
  Music::endInterlude();
  leave();
}

void DarezoRampage::leave() {
  constexpr double Depth = 300, GunDrop = 30, Seconds = 0.5;
  if (_state != State::Rising && _state != State::Standing) return;
  _state = State::Leaving;
  // Both tweens would go on writing the y and the rotation that the exit now drives.
  for (const auto& motion : {_rise.lock(), _lean.lock()}) {
    if (motion) motion->terminate();
  }
  _figure->switchOff();
  _figure->stretchBolt(0, AimSeconds);
  HoleEaser::ease(_figure, Seconds, GenericEaser::ACCEL)
      ->addProp("y", _figure->y(), AppBase::ScreenHeight + Depth)
      ->addProp("rotation", _figure->rotation(), 0);
  // The arm takes the same half second as the fall of the body, so onLeft comes when both are
  // through.
  const auto& arm = _figure->gunArm();
  HoleEaser::rotateTo(arm, arm->rotation() - GunDrop, Seconds, GenericEaser::ACCELDEACCEL,
                      bind(&DarezoRampage::onLeft));
}

void DarezoRampage::onLeft() {
  if (_state != State::Leaving) return;  // another has taken his place
  // This must be set before complete(), which leads to cleanup(): in any other state that would
  // cut off the tune.
  _state = State::Gone;
  SoundEffects::play(SoundEffects::BlasterLoopEnd);
  complete();
}

// After a whole rampage the tune plays out.
void DarezoRampage::cleanup() {
  if (std::exchange(_state, State::Gone) != State::Gone) Music::endInterlude();
  _hum.stop();
  // A retry from idle() may still be waiting.
  HoleTime::cancelCall(bind(&DarezoRampage::cycle));
  if (!_figure) return;
  _figure->switchOff();
  _figure->removeFromParent();
}
