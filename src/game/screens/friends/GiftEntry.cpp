/*
 * Shows one life in the inbox, sent or requested, and takes its button through tap, server call
 * and answer. A tap hides the button and hands the gift to FriendsList; the answer writes the
 * status, may add a check, and reports to the page through _onChange. If the answer may have been
 * lost, _isInDoubt stays set until onListed reads the gift's state again and either offers the
 * button anew or shows the matter as done. _isRequest is fixed at construction, so the row keeps
 * its kind while the gift's state moves on.
 */
#include "game/screens/friends/GiftEntry.h"

#include <cmath>

#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/ServerLine.h"
#include "game/kit/ui/Button.h"
#include "game/screens/friends/HeartFlight.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "renderer/elements/VortTextRendered.h"

GiftEntry::GiftEntry(Sheet sheet, std::shared_ptr<FriendData> player, std::shared_ptr<messages::Gift> gift,
                     std::shared_ptr<VortTexture> heart, const Callback<>& onChange)
    : FriendRow(std::move(sheet), Paper::Gift, std::move(player), onChange),
      _gift(std::move(gift)),
      _heartTexture(std::move(heart)),
      _isRequest(_gift->state() == messages::Gift::REQUESTED) {}

void GiftEntry::setUp() {
  FriendRow::setUp();
  _button = _isRequest ? addButton(ButtonStyle::GreenMed, L["SEND"], bind(&GiftEntry::sendGift))
                       : addButton(ButtonStyle::GreenMed, L["ACCEPT"], bind(&GiftEntry::onClickAccept));
  _button->name = _isRequest ? "send" : "accept";
  addHeart();
  offer();
}

void GiftEntry::offer() {
  _button->visible = true;
  _status->setText("");
  if (_isRequest) return;
  // The timer is set before the first direct update, because that update cancels it when there is
  // nothing to count down.
  TimeMan::callAfter(bind(&GiftEntry::updateTimeRemaining), 1, 0);
  updateTimeRemaining();
}

void GiftEntry::cleanup() {
  TimeMan::cancelCall(bind(&GiftEntry::updateTimeRemaining));
  FriendRow::cleanup();
}

void GiftEntry::addHeart() {
  constexpr double Scale = 0.8, Turn = -25;
  constexpr Point OnButton = {-2, 48};
  _heart = _button->addImage(_heartTexture, OnButton.x, OnButton.y, Scale, Scale, Turn);
}

void GiftEntry::updateTimeRemaining() {
  constexpr double CountsFromSeconds = 12 * 3600;
  // Despite its name, expires_in is compared with the wall clock, so it is a point in time in
  // milliseconds. With 90,500 ms to go this gives 90.5, shown as 90.
  const double seconds = (_gift->expires_in() - Platform::the().clock->wallClockMs()) / 1000;
  if (seconds >= 1 && seconds < CountsFromSeconds)
    return _status->setText(L["EXPIRES"] + " " + Util::formatTimeRemaining(std::floor(seconds)));
  // At twelve hours or more the row shows no time and stops its timer; below one second it counts
  // as expired.
  TimeMan::cancelCall(bind(&GiftEntry::updateTimeRemaining));
  if (seconds >= 1) return;
  _status->setText(L["EXPIRED"]);
  _button->disable();
}

void GiftEntry::showCheck() {
  const auto check = addChild(make<Button>(ButtonStyle::GreenCheck));
  check->name = "done";
  check->interactive = false;
  check->setX(_button->x());
  check->setY(_button->y());
}

void GiftEntry::sendGift() {
  if (!canSend()) return;
  _button->visible = false;
  FriendsList::sendGift(_friend->Userid, _gift, bind(&GiftEntry::onSent));
}

void GiftEntry::onSent(const NetError* error) {
  _isInDoubt = ServerLine::mayHaveArrived(error);
  _status->setText(L[error ? "SERVER_ERROR" : "LIFE_SENT"]);
  if (!error) showCheck();
  _onChange();
}

void GiftEntry::onClickAccept() {
  // Checked before the report, so a tap that can't accept isn't counted. The page's button for all
  // lives calls acceptGift directly and skips this report.
  if (!canAccept()) return;
  FriendsList::reportLifeFrom(_gift->player_from(), "collect_one_life");
  acceptGift();
}

void GiftEntry::acceptGift() {
  if (!canAccept()) return;
  _button->visible = false;
  // Otherwise a later tick would write the time over the server's answer.
  TimeMan::cancelCall(bind(&GiftEntry::updateTimeRemaining));
  FriendsList::acceptGift(_gift, bind(&GiftEntry::onAccepted));
}

void GiftEntry::onAccepted(const NetError* error) {
  _isInDoubt = ServerLine::mayHaveArrived(error);
  const bool isFull = error && error->isRefusal(messages::ErrorReply::FULL);
  const bool isExpired = error && error->isRefusal(messages::ErrorReply::GIFT_EXPIRED);
  _status->setText(L[!error      ? "LIFE_ACCEPTED"
                     : isFull    ? "LIVES_FULL"
                     : isExpired ? "LIFE_EXPIRED"
                                 : "SERVER_ERROR"]);
  // A full player still gets the check and the flight, which then ends in a drop. An expired life
  // gets neither.
  if (error && !isFull && !isExpired) return;
  if (!isExpired) showCheck();
  // _onChange runs here at once when nothing flies; otherwise the flight calls it on arrival.
  if (isExpired || !onStage()) return _onChange();
  HeartFlight::toStrip(_heart, !isFull, _onChange);
}

void GiftEntry::onListed() {
  // The exchange clears the doubt, so a second list adds no second check.
  if (!std::exchange(_isInDoubt, false)) return;
  if (canSend() || canAccept()) return offer();
  _status->setText(L[_isRequest ? "LIFE_SENT" : "LIFE_ACCEPTED"]);
  showCheck();
}
