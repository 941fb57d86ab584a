/*
 * Whether a row can be picked is settled in setUp and kept in _checkBox: null for a friend who
 * can't be asked, and the other methods test for that. A tap flips the box through setChecked,
 * which reports to _onChange. The answer to a request goes to setGiftRequestStatus, which drops
 * the box for good once the request is sent.
 */
#include "game/screens/friends/FriendEntry.h"

#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Button.h"
#include "game/services/friends/FriendData.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "renderer/elements/VortTextRendered.h"

std::string FriendEntry::playedAgoText(double agoMs) {
  constexpr double HourMs = 3600000;
  constexpr int Day = 24, Fortnight = 14 * Day;
  // The negated test also ends NaN here, before the cast. Below it whole hours count: 47.9 hours
  // give 47, which is yesterday; 50 give 50 / 24 = 2 days. A time ahead of the clock counts as 0
  // hours, playing now.
  if (!(agoMs < Fortnight * HourMs)) return "";
  const int hours = static_cast<int>(std::max(0.0, agoMs) / HourMs);
  if (hours >= 2 * Day)
    return LocalizedStrings::fill(L["PLAYED_DAYS_AGO"], {{"%days%", std::to_string(hours / Day)}});
  if (hours >= Day) return L["PLAYED_YESTERDAY"];
  if (hours >= 2) return LocalizedStrings::fill(L["PLAYED_HOURS_AGO"], {{"%hours%", std::to_string(hours)}});
  return L[hours == 1 ? "PLAYED_1HOUR_AGO" : "PLAYING_NOW"];
}

void FriendEntry::setUp() {
  constexpr double DisabledAlpha = 0.8, BoxFromRight = 38, BoxY = 28, BoxScale = 0.85;
  FriendRow::setUp();
  if (!_friend->canRequestLifeFrom()) {
    _status->setText(L[_friend->hasRequestedLifeFrom() ? "PENDING" : "TOO_SOON"]);
    interactive = false;
    return setAlpha(DisabledAlpha);
  }
  const auto& played = _friend->TimeLastPlayed;
  _playedAgo = addSmallPrint("", DarkInk);
  if (played) _playedAgo->setText(playedAgoText(Platform::the().clock->wallClockMs() - *played));
  _checkBox = addChild(make<Button>(ButtonStyle::CheckBox));
  // The row's own listeners flip the box; if it took the press as well, one tap could count twice.
  _checkBox->interactive = false;
  _checkBox->setScaleX(BoxScale);
  _checkBox->setScaleY(BoxScale);
  _checkBox->setX(getWidth() - BoxFromRight);
  _checkBox->setY(BoxY);
  _checkBox->setChecked(true);
  addEventListener("mouseDown", bind(&FriendEntry::onPress));
  addEventListener("mouseUp", bind(&FriendEntry::onRelease));
}

void FriendEntry::cleanup() {
  // A failed request may have left this call waiting, and it must not reach a row that is cleaned
  // up.
  TimeMan::cancelCall(bind(&FriendEntry::hideStatus));
  FriendRow::cleanup();
}

bool FriendEntry::isChecked() const {
  return _checkBox && _checkBox->isChecked();
}

void FriendEntry::setChecked(bool checked) {
  constexpr double RefreshSeconds = 0.1;  // one refresh for all rows that change together
  if (_checkBox) _checkBox->setChecked(checked);
  TimeMan::callAfter(_onChange, RefreshSeconds);
}

void FriendEntry::onPress(PointerEvent& press) {
  _tap.press(press);
}

void FriendEntry::onRelease(PointerEvent& release) {
  constexpr double ScrollFrom = 20;  // units
  if (_tap.isTap(release, ScrollFrom)) setChecked(!isChecked());
}

void FriendEntry::setGiftRequestStatus(const NetError* error) {
  constexpr double HIDE_STATUS_DELAY = 5;
  if (!_checkBox) return;
  // With code 0 no status is shown, and the box stays so that the friend can be asked again.
  const bool wasNotSent = error && error->code == 0;
  _checkBox->visible = wasNotSent;
  if (wasNotSent) return;
  _status->setText(L[!error                                          ? "SENT"
                     : error->code == messages::ErrorReply::TOO_SOON ? "TOO_SOON"
                                                                     : "SERVER_ERROR"]);
  _status->setAlpha(1);
  _playedAgo->setAlpha(0);
  if (error) return TimeMan::callAfter(bind(&FriendEntry::hideStatus), HIDE_STATUS_DELAY);
  // An earlier failure may have left hideStatus waiting, which would fade out the SENT line.
  TimeMan::cancelCall(bind(&FriendEntry::hideStatus));
  std::exchange(_checkBox, nullptr)->removeFromParent();
  interactive = false;
}

void FriendEntry::hideStatus() {
  constexpr double Seconds = 0.5;
  GenericEaser::fadeOut(_status, Seconds);
  GenericEaser::fadeIn(_playedAgo, Seconds);
}
