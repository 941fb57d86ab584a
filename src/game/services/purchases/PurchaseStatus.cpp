/*
 * Carries a purchase from its first sign to the one call of `_onEnd`. The waits are steps bound to
 * this object: `limitWait` and `waitForServer` put a deadline on the shop and on the server, and
 * `report` replaces what is pending with `showOutcome`, which leads to `end` through `endAfter`. A
 * step is cancelled by binding the same method again, so a new step belongs in the list of
 * `cancelSteps` too.
 */
#include "game/services/purchases/PurchaseStatus.h"

#include <utility>

#include "framework/Console.h"
#include "framework/TimeMan.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/services/purchases/DarezoSign.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "renderer/elements/VortStage.h"

void PurchaseStatus::setUp() {
  if (_usesSign) DarezoSign::show(L["PURCHASE_CONNECTING"], true);
  _noTaps = KestrinTarvo::GameStage->taps.hold("purchase");
  _beganAtMs = Platform::the().clock->runTimeMs();
}

void PurchaseStatus::schedule(Step step, double seconds) {
  TimeMan::callAfter(bind(step), seconds);
}

void PurchaseStatus::limitWait() {
  // The deadline of an earlier `waitForServer` goes, so that `fail` can't cut short the wait for
  // the shop.
  TimeMan::cancelCall(bind(&PurchaseStatus::fail));
  schedule(&PurchaseStatus::giveUp, GameSettings::IAPTimeoutMillis / 1000.0);
}

void PurchaseStatus::waitForServer() {
  constexpr double Seconds = 40;  // time for a request that hangs, and another
  // After a success the pending steps are those that show it and end; cancelling them would leave
  // the purchase open.
  if (_isSuccess) return;
  cancelSteps();
  schedule(&PurchaseStatus::fail, Seconds);
}

void PurchaseStatus::fail() {
  report(false);
}

void PurchaseStatus::cancelSteps() {
  for (const Step step :
       {&PurchaseStatus::giveUp, &PurchaseStatus::fail, &PurchaseStatus::showOutcome, &PurchaseStatus::end}) {
    TimeMan::cancelCall(bind(step));
  }
}

void PurchaseStatus::showSign() {
  if (std::exchange(_usesSign, true)) return;
  DarezoSign::show(L[_outcome ? _outcome : "PURCHASE_CONNECTING"], !_outcome);
  if (_outcome) DarezoSign::setCloseOnAnyClick();
}

void PurchaseStatus::report(bool success) {
  // A failure may still turn into a success: `report(true)` after `fail` cancels the pending end
  // and shows the new outcome.
  if (_isSuccess) return;
  _isSuccess = success;
  cancelSteps();
  showOutcome();
}

void PurchaseStatus::showOutcome() {
  constexpr double LeastConnectingSeconds = 1, CloseEnoughSeconds = 0.05, OutcomeSeconds = 1.5;
  if (!KestrinTarvo::Singleton->isStageActive()) return schedule(&PurchaseStatus::showOutcome, 0);
  // If the connecting text has stood for 300 ms, the outcome waits another 0.7 s; after 970 ms the
  // missing 0.03 s is close enough.
  const double earlyBy = LeastConnectingSeconds - (Platform::the().clock->runTimeMs() - _beganAtMs) / 1000.0;
  if (earlyBy > CloseEnoughSeconds) return schedule(&PurchaseStatus::showOutcome, earlyBy);

  const char* const outcome = _isSuccess ? "PURCHASE_COMPLETE" : "PURCHASE_FAIL";
  // If the player has closed the sign, a success opens it again; a failure doesn't.
  const bool comesBack = _isSuccess && _usesSign && !DarezoSign::isOpen();
  comesBack ? DarezoSign::show(L[outcome], false) : DarezoSign::setText(L[outcome], false);
  endAfter(OutcomeSeconds, outcome);
}

void PurchaseStatus::reportNoShop() {
  constexpr double Seconds = 5;
  SoundEffects::play(SoundEffects::CantConnect);
  DarezoSign::setText(L["PURCHASE_NOCONNECT"], false);
  endAfter(Seconds, "PURCHASE_NOCONNECT");
}

void PurchaseStatus::giveUp() {
  if (!_isSuccess) end();
}

void PurchaseStatus::endAfter(double seconds, const char* outcome) {
  _outcome = outcome;
  DarezoSign::setCloseOnAnyClick();
  schedule(&PurchaseStatus::end, seconds);
}

void PurchaseStatus::end() {
  // `_onEnd` may let go of the last other owner while this method is still running.
  const auto keepAlive = shared_from_this();
  if (!KestrinTarvo::Singleton->isStageActive()) return schedule(&PurchaseStatus::end, 0);
  cancelSteps();
  _noTaps.release();
  DarezoSign::hide();
  Console::info("Clearing last purchase");
  std::exchange(_onEnd, nullptr)(_isSuccess);
}
