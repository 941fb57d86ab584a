// A spin of the prize wheel, from the push to the last coin.

#include <algorithm>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/Gateway.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/screens/wheel/CoinStream.h"
#include "game/screens/wheel/DailySpin.h"
#include "game/screens/wheel/Darezo.h"
#include "game/screens/wheel/FlyingPrize.h"
#include "game/screens/wheel/PipeLights.h"
#include "game/screens/wheel/SpinButton.h"
#include "game/screens/wheel/SpinPrize.h"
#include "game/screens/wheel/SpinSigns.h"
#include "game/screens/wheel/Wheel.h"
#include "game/screens/wheel/WheelArt.h"
#include "game/screens/wheel/WheelCloseButton.h"
#include "game/screens/wheel/WheelPointer.h"
#include "game/screens/wheel/Zephrine.h"
#include "game/services/marketing/EventUtils.h"

namespace {

// Limits both the coins of a stream and the flung prizes; the amount credited does not depend on
// it.
constexpr int MostFlyingPieces = 50;

}  // namespace

void DailySpin::startSpin(bool clockwise) {
  // Button and swipe both end up here, so this check is what keeps a second spin from starting
  // during the first.
  if (_state != State::Ready || !PlayerItems::hasSpin()) return;
  _spin = {};
  _clockwise = clockwise;
  _swipe.release();
  _signs->setCurrentSpinScore(0);
  _closeButton->slideOut();
  _spinSign->disable();
  // After `disable`, because both tint the label and the darker tint set here is the one to
  // remain.
  _spinSign->startSpin();
  startWheel();
}

void DailySpin::startWheel() {
  constexpr double FadeSeconds = 0.3;
  SoundEffects::fadeOut(std::exchange(_stopSound, nullptr), FadeSeconds);
  SoundEffects::play(SoundEffects::WheelSpin);
  _turning.halt();
  _wheel->stopping = false;
  _wheel->setRotating(true);
  _pipeLights->stop();
  _darezo->startJump();
  _zephrine->startBreezy();
  // The server's one answer covers the whole sequence, so from the second step on the wheel goes
  // straight to its next landing.
  if (_spin.step > 0) return finishSpin();
  _state = State::Claiming;
  if (Gateway::hasServerSession()) return claimSpin();
  Gateway::refreshAfterSleep(true, false, bind(&DailySpin::onLineChecked));
}

// The spin with which the line went down may have reached the server, and been the last or the free one.
void DailySpin::onLineChecked() {
  if (!PlayerItems::hasSpin() || (_wheel->isFree() && !PlayerItems::hasDailySpin())) {
    // Without a reply `onClaimed` resets the screen, which shows the true count and, if the free
    // spin is gone, swaps the wheel.
    return onClaimed(nullptr, nullptr);
  }
  // The refresh may have changed the number of spins, so the sign shows one less than the new
  // count.
  _spinSign->startSpin();
  claimSpin();
}

void DailySpin::claimSpin() {
  Gateway::ask<messages::ClaimSpinReply>(messages::ClaimSpin(), bind(&DailySpin::onClaimed));
}

void DailySpin::onClaimed(const NetError*, const messages::ClaimSpinReply* reply) {
  // Before anything else, as `resetState` does nothing while the state is Claiming and the wheel
  // would turn on without end.
  _state = State::Landing;
  if (!reply || !reply->has_spin()) return resetState();
  PlayerItems::consumeSpin();
  _spin.reward = reply->spin();
  const messages::Prize& total = _spin.reward.spin_total();
  // The prize is credited before the wheel shows it, so cutting the spin short costs the player
  // nothing. A total that could not be credited is removed, and `payOut` then skips the
  // celebration.
  if (!creditSpinPrize(total)) {
    _spin.reward.clear_spin_total();
  } else if (total.type() == messages::Prize::COINS) {
    _spin.coins = total.quantity();
    _coinsWon = addCapped(_coinsWon, _spin.coins);
  }
  // A spin that this wheel can't act out ends here with its prize already credited; for coins, the
  // reset shows the new total.
  if (const char* fault = _wheel->table().faultOf(_spin.reward)) {
    Console::error(std::string("The wheel can't show a spin: ") + fault);
    return resetState();
  }
  finishSpin();
}

// Landings.

void DailySpin::finishSpin() {
  constexpr double ROTATION_DURATION = 4;
  _state = State::Landing;
  const std::vector<int> slots = _wheel->table().slotsFor(_spin.reward.spin_sequence(_spin.step));
  // Several slots may stand for the same prize; one of them is drawn at random.
  _spin.rewardIndex = slots[Util::randUint(static_cast<std::uint32_t>(slots.size()))];
  const double target = _wheel->table().landingRotation(_spin.rewardIndex, Util::randSpread(0.5), _clockwise);
  // The start angle is normalized so that it goes with the target just worked out. The ease slows
  // towards its end and calls `onSpinFinished` there.
  _turning = GenericEaser::ease(_wheel, ROTATION_DURATION, std::make_shared<Power>(EasingFraction::OUT, 3),
                                bind(&DailySpin::onSpinFinished))
                 ->addProp("rotation", Util::normalizeAngle(_wheel->rotation()), target);
}

void DailySpin::onSpinFinished() {
  constexpr double MultiplierSeconds = 0.6, NextStepSeconds = 1.5;
  _wheel->setRotating(false);
  // The step is counted on here, so below it is the number of landings made. In a sequence of two,
  // the first landing leaves 1 and another step follows; the second leaves 2 and the prize is
  // paid.
  const messages::Prize& prize = _spin.reward.spin_sequence(_spin.step++);
  // Multipliers compound: landing on 2 and then on 5 gives 10.
  if (prize.type() == messages::Prize::MULTIPLIER) _spin.multiplier *= prize.quantity();
  _stopSound = SoundEffects::play(SoundEffects::WheelStop);
  if (!_wheel->isFree()) _pipeLights->start(_wheel->table().slot(_spin.rewardIndex).light);
  _wheel->animatePrizeIcon(_spin.rewardIndex);
  settleWheel();
  if (_spin.step == _spin.reward.spin_sequence_size()) return payOut();
  _state = State::BetweenSteps;
  TimeMan::callAfter(bind(&DailySpin::showMultiplier), MultiplierSeconds);
  // Leaves the multiplier on show for 0.9 seconds before the wheel starts again. Both calls are
  // among those that `cancelSpin` takes back.
  TimeMan::callAfter(bind(&DailySpin::startWheel), NextStepSeconds);
}

// The bent pointer pushes the wheel back a little.
void DailySpin::settleWheel() {
  constexpr double Seconds = 1.5, PushPerBend = 0.1;
  // One degree against the spin, plus a tenth of the pointer's bend: after a clockwise spin with
  // the pointer at -20, that is -1 - 2 = -3 degrees.
  const double back = (_clockwise ? -1 : 1) + _pointer->rotation() * PushPerBend;
  _wheel->stopping = true;
  _turning = GenericEaser::rotateTo(_wheel, _wheel->rotation() + back, Seconds, GenericEaser::ACCELDEACCEL);
}

void DailySpin::showMultiplier() {
  _signs->setMultiplier(_spin.multiplier);
}

// The prize.

void DailySpin::payOut() {
  constexpr double FlySeconds = 0.2, RollUpSeconds = 0.7, CascadeSeconds = 1;
  if (!_spin.reward.has_spin_total()) return resetState();
  const messages::Prize total = _spin.reward.spin_total();
  if (total.type() != messages::Prize::COINS) {
    // The reset below frees the screen for another spin, or another wheel, before these 0.2
    // seconds are over. So the prize is copied and the icon's place is read now, and the call is a
    // lambda that `cancelSpin` doesn't know.
    TimeMan::callAfter(
        [screen = self(this), total, from = landedIconPlace()] { screen->flingPrizes(total, from); },
        FlySeconds);
    return resetState();
  }
  _state = State::PayingOut;
  // The coins fly first, the amount before multiplying appears half a second later, and the
  // roll-up into the total follows after 0.3 more. The spin ends when that roll-up calls
  // `resetState`.
  TimeMan::callAfter(bind(&DailySpin::streamCoins), FlySeconds);
  TimeMan::callAfter(bind(&DailySpin::showUnitAmount), RollUpSeconds);
  TimeMan::callAfter(bind(&DailySpin::addCoinsToTotal), CascadeSeconds);
  EventUtils::customEvent("Spin_Amount", _spin.coins, 0,
                          {"Virtual_Economy", "Premium_Currency_Collect", "Daily_Spin"});
}

Point DailySpin::landedIconPlace() const {
  const auto icon = _wheel->getPrizeImage(_spin.rewardIndex);  // lifted, it is a child of the screen
  return {icon->x(), icon->y()};
}

void DailySpin::streamCoins() {
  constexpr int WorthOfOne = 500;
  const Point from = landedIconPlace();
  // One coin stands for 500, within limits: 300 still sends 1, 4000 sends 8, and from 25000 on it
  // is 50.
  _coinStream->streamCoins(std::clamp(_spin.coins / WorthOfOne, 1, MostFlyingPieces), from.x, from.y);
}

void DailySpin::showUnitAmount() {
  showMultiplier();  // the last step may have been one
  // `_spin.coins` already includes the multiplier. With 3000 coins and a multiplier of 3 the sign
  // shows 1000.
  _signs->setCurrentSpinScore(_spin.coins / _spin.multiplier);
}

void DailySpin::addCoinsToTotal() {
  // The higher the multiplier, the shorter the delay: 0.3 below 5, 0.2 from 5 and 0.1 from 10.
  _signs->updateTotalDelay = _spin.multiplier >= 10 ? 0.1 : _spin.multiplier >= 5 ? 0.2 : 0.3;
  _signs->addCurrentScoreToTotal(_spin.coins / _spin.multiplier, bind(&DailySpin::resetState));
}

void DailySpin::flingPrizes(const messages::Prize& prize, Point from) {
  std::shared_ptr<VortTexture> picture;
  if (prize.type() == messages::Prize::TEES) picture = WheelArt::picture("wheelToken_11");
  if (prize.type() == messages::Prize::ITEM)
    picture = Textures::getPremiumItemIconSmallTexture(prize.item_id());
  // Other kinds of prize have no picture here, and nothing is flung.
  if (!picture) return;
  for (int i = 0; i < std::min(prize.quantity(), MostFlyingPieces); ++i)
    addChild(make<FlyingPrize>(picture, from));
}

void DailySpin::cancelSpin() {
  // The calls are found again by their binding, so a step that is booked with `callAfter` and
  // should end with the spin has to be in this list.
  for (const auto step : {&DailySpin::showMultiplier, &DailySpin::startWheel, &DailySpin::streamCoins,
                          &DailySpin::showUnitAmount, &DailySpin::addCoinsToTotal})
    TimeMan::cancelCall(bind(step));
  _signs->stopCascade();
  // A wheel that has already landed is left to finish its small push back; `startWheel` or a swap
  // halts that if need be.
  if (!_wheel->rotating()) return;
  _turning.halt();
  _wheel->setRotating(false);
}
