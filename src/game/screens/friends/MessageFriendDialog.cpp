/*
 * Lets the player pick one of several ready-made lines and send it to a friend as a push message.
 * initDialog draws random texts from the set for the message type and lays a touch target over
 * each slip; onPickLine marks the choice and reveals the action button. onAction signs the player
 * in, and send then closes the dialog and either sends at once or, with push turned off, asks for
 * enrolment first. That later part works on copies of text and recipient, because the dialog may
 * be gone by then.
 */
#include "game/screens/friends/MessageFriendDialog.h"

#include <numeric>

#include "framework/AppBase.h"
#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/server/Gateway.h"
#include "game/core/server/ServerLine.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/core/shell/WhereAsked.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ShortText.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/marketing/PushEnrollDialog.h"
#include "game/services/marketing/ZIREvaInterface.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "platform/display/TextUnits.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortTarget.h"

namespace {

// A text's key is keyStart and a number from 0 to variants - 1, so each of these needs a localized
// text.
struct MessageSet {
  const char* keyStart;
  int variants;
  bool namesGivenHole;  // and not the player's current one
  bool isBrag;
};
// The place in the table is the message type, counted from 1, so a new set belongs at the end.
// Types 7 to 9 use the texts of 1 to 3 and differ only in being brags. No set may have fewer
// variants than the dialog has lines.
constexpr MessageSet MessageSets[] = {
    {"FRIEND_MESSAGE_AHEAD_", 5, false, false},
    {"FRIEND_MESSAGE_BEHIND_", 5, false, false},
    {"FRIEND_MESSAGE_SAME_", 5, false, false},
    {"FRIEND_MESSAGE_LEADER_NOT_COMPLETED_", 4, true, false},
    {"FRIEND_MESSAGE_LEADER_HIGHER_", 5, true, false},
    {"FRIEND_MESSAGE_LEADER_LOWER_", 5, true, false},
    {"FRIEND_MESSAGE_AHEAD_", 5, false, true},
    {"FRIEND_MESSAGE_BEHIND_", 5, false, true},
    {"FRIEND_MESSAGE_SAME_", 5, false, true},
    {"FRIEND_MESSAGE_SELF_BRAG_", 5, true, true},
};

const MessageSet& messageSetOf(int type) {
  // Type 10 takes the last set, index 9. Anything outside the table, such as 0 or 11, falls back
  // to the first.
  return MessageSets[type >= 1 && type <= std::ssize(MessageSets) ? type - 1 : 0];
}

void reportMessage(const std::string& text, const FriendData& sender, const FriendData& recipient) {
  constexpr int ReportedLength = 20;
  ValueMap figures;
  figures["send"] = sender.RaveID;
  figures["s_hole"] = sender.getCurrentHole();
  figures["rec"] = recipient.RaveID;
  figures["r_hole"] = recipient.getCurrentHole();
  // The length is in UTF-16 units and has to be turned into bytes for substr.
  figures["msg"] = text.substr(0, byteOfUnit(text, ReportedLength));
  EventUtils::customEvent("prefab", 1, 1, {"social", "player_message", ""}, figures);
}

void sendPlayerMessage(const std::string& text, const FriendData& recipient) {
  constexpr int LifetimeSeconds = 3600;
  const FriendData& sender = *FriendsList::getSelfData();
  messages::SendPushMessage message;
  message.set_message_content(
      LocalizedStrings::fill(L["FRIEND_MESSAGE_RECEIVED_TITLE"], {{"%player%", sender.Name}}) + text);
  *message.add_recipients() = recipient.Userid;
  message.set_extra_data("{}");
  message.set_ttl(LifetimeSeconds);
  Console::info("SENDING MESSAGE TO " + recipient.Name);
  Gateway::ask<messages::SendPushMessageReply>(message, [](const NetError* error, const auto*) {
    if (error) Console::info("ERROR SENDING PLAYER TO PLAYER MESSAGE " + std::to_string(error->code));
    ServerLine::tellIfUnanswered(error);
  });
  // Doesn't depend on the answer, so the figures count messages handed over, not those delivered.
  reportMessage(text, sender, recipient);
}

// The device needs a while to register. A message waits that long, but not for another player.
void sendAfterEnrolment(const std::string& text, const std::shared_ptr<FriendData>& recipient) {
  constexpr double WaitSeconds = 10;
  // The player's data is fetched now and again when the timer fires. If the two pointers differ,
  // another player is signed in and the message is dropped.
  const auto send = [text, recipient, sender = FriendsList::getSelfData()] {
    if (sender == FriendsList::getSelfData()) sendPlayerMessage(text, *recipient);
  };
  const auto onAnswered = [send] {
    // If push is still off after the dialog, the message is given up.
    if (ZIREvaInterface::pushNotificationEnabled()) TimeMan::callAfter(send, WaitSeconds);
  };
  PushEnrollDialog::showDialog(PushEnrollDialog::PUSH_DIALOG_MESSAGE_4, true, onAnswered, recipient->Name);
}

}  // namespace

std::shared_ptr<MessageFriendDialog> MessageFriendDialog::showDialog(int messageType, const Players& players,
                                                                     int holeId, const Callback<>& closure) {
  // The closure runs at once, so a caller that waits for it can go on. Callers must be ready for a
  // null dialog.
  if (!DevicePlatform::isPushSupported || players.empty()) {
    closure();
    return nullptr;
  }
  // With push off, nothing is registered yet; the player is asked only once he has a message to
  // send.
  if (ZIREvaInterface::pushNotificationEnabled()) ZIREvaInterface::ph_RegisterForPushNotifications();
  const auto dialog = make<MessageFriendDialog>(messageType, players.front(), holeId, closure);
  dialog->show();
  return dialog;
}

MessageFriendDialog::MessageFriendDialog(int messageType, std::shared_ptr<FriendData> recipient, int holeId,
                                         const Callback<>& closure)
    : PopUpDialog(false), _messageType(messageType), _recipient(std::move(recipient)), _holeId(holeId) {
  callOnClose(closure.weak());
}

void MessageFriendDialog::initDialog() {
  constexpr int SheetWidth = 1024, SheetHeight = 512;
  constexpr double AboveMiddle = 30, RoomForName = 300;
  const auto art = Platform::the().symbols->create("link_send_player_msg");
  // The name is shortened before it goes into the title, so the cut falls on the name and not on
  // the rest of the sentence.
  const std::string player =
      shortenedToFit(LocalizedStrings::toUpperCase(_recipient->Name),
                     art->findAs<TextField>("inst_headerText")->defaultTextFormat(), RoomForName);
  writeArtText(*art, "inst_headerText",
               LocalizedStrings::fill(L["FRIEND_MESSAGE_SEND_TITLE"], {{"%player%", player}}));
  // Has to come before the loop below, which writes these texts onto the slips.
  chooseTexts();

  setX(AppBase::ScreenWidth / 2.0);
  setY(AppBase::ScreenHeight / 2.0 - AboveMiddle);
  // The checks are named separately so that each becomes a child of its own, which can be hidden,
  // scaled and faded. Each line needs its check and its slip in the art.
  const auto face = addChild(VortUtils::spriteToVortElement(
      art, {art->name, "greenCheck_paint_0", "greenCheck_paint_1", "greenCheck_paint_2"}, SheetWidth,
      SheetHeight));
  for (std::size_t i = 0; i < _lines.size(); ++i) {
    _lines[i].check = face->findChildByName("greenCheck_paint_" + std::to_string(i));
    addLine(_lines[i], static_cast<int>(i), *art);
  }
  addButtons(*art);
}

void MessageFriendDialog::chooseTexts() {
  const MessageSet& set = messageSetOf(_messageType);
  // In a set that names the given hole, 12 yields "12"; 0 means none was given, and then the
  // player's current hole is used, as in the other sets.
  const std::string hole = std::to_string(
      set.namesGivenHole && _holeId != 0 ? _holeId : FriendsList::getSelfData()->getCurrentHole());
  std::vector<int> variants(static_cast<std::size_t>(set.variants));
  std::iota(variants.begin(), variants.end(), 0);
  for (Line& line : _lines) {
    // The upper bound has to be exclusive, since begin() plus the size would be past the last
    // variant.
    const auto drawn = variants.begin() + Util::randRangeInt(0, static_cast<int>(variants.size()));
    line.text =
        LocalizedStrings::fill(L[set.keyStart + std::to_string(*drawn)], {{"%num%", hole}, {"%num%", hole}});
    // What was drawn is taken out, so no text appears twice: after 2 out of five, 0, 1, 3 and 4
    // remain.
    variants.erase(drawn);
  }
}

void MessageFriendDialog::addLine(Line& line, int index, const Clip& art) {
  constexpr double Gap = 5;
  const auto slip = art.findAs<DisplayContainer>("message_lineItem_" + std::to_string(index));
  writeArtText(*slip, "inst_captionText", line.text);
  line.check->visible = false;
  line.target = addChild(make<VortTarget>(slip->width(), slip->height() - Gap));
  line.target->name = "line" + std::to_string(index);
  line.target->setX(slip->x());
  line.target->setY(slip->y());
  line.target->addEventListener(Util::TouchClickEvent, bind(&MessageFriendDialog::onPickLine));
}

void MessageFriendDialog::addButtons(const Clip& art) {
  constexpr double CloseScale = 0.8, CloseTurn = 15, ActionTurn = -2;
  const auto closePlace = art.find("inst_close"), actionPlace = art.find("inst_action");
  initCloseButton(ButtonStyle::RedX, "", closePlace->x(), closePlace->y());
  _closeButton->name = "close";
  _closeButton->setScaleX(CloseScale);
  _closeButton->setScaleY(CloseScale);
  _closeButton->setRotation(CloseTurn);
  showCloseButton();

  _actionButton = addChild(make<Button>(ButtonStyle::OrangeBig,
                                        L[messageSetOf(_messageType).isBrag ? "FB_SHARE" : "SEND"],
                                        bind(&MessageFriendDialog::onAction)));
  _actionButton->name = "send";
  _actionButton->setX(actionPlace->x());
  _actionButton->setY(actionPlace->y());
  _actionButton->setRotation(ActionTurn);
  // Stays hidden until a line is picked. send relies on this, as it uses _picked without a check.
  _actionButton->visible = false;
}

void MessageFriendDialog::onPickLine(Event& press) {
  constexpr double Seconds = 0.33, SparkleInset = 50, SparkleSeconds = 0.1;
  // The listener is put on the targets of _lines only, so the search finds a line.
  Line& line =
      *std::ranges::find_if(_lines, [&](const Line& one) { return one.target.get() == press.currentTarget; });
  // _picked points into _lines, whose elements must therefore stay where they are. A second tap on
  // the same line changes nothing.
  Line* const former = std::exchange(_picked, &line);
  if (former == &line) return;
  // If this line was given up a moment ago, its check may still be fading. The fade has to stop
  // and the alpha go back to 1, or the check would vanish again.
  line.checkMotion.halt();
  line.check->visible = _actionButton->visible = true;
  line.check->setAlpha(1);
  line.checkMotion = GenericEaser::ease(line.check, Seconds, GenericEaser::ELASTIC)
                         ->addProp("scaleX", 0, 1)
                         ->addProp("scaleY", 0, 1);
  if (!former) return;
  former->checkMotion.moveTo(former->check, "alpha", 0, Seconds);
  // Without a sparkle from make, the former check simply fades.
  if (const auto sparkle = Sparks::make(Particles::DefuseSparkleGreenConfig)) {
    sparkle->setX(former->target->x() + SparkleInset);
    sparkle->setY(former->target->y() + SparkleInset);
    sparkle->setRotation(90);
    sparkle->setScaleX(0.5);
    addChild(sparkle)->start(SparkleSeconds);
  }
}

void MessageFriendDialog::onAction() {
  // A brag sends nothing from here; closing leaves the next step to the closure given to
  // showDialog.
  if (messageSetOf(_messageType).isBrag) return close();
  // Keeps a second tap from sending twice while the sign-in runs. send enables the button again if
  // the sign-in fails.
  _actionButton->disable();
  Gateway::ensureSignedIn(
      [dialog = self(this), asked = WhereAsked()](bool isSignedIn) { dialog->send(isSignedIn, asked); },
      true);
}

// A message that can't go out stays, and may be sent again.
void MessageFriendDialog::send(bool isSignedIn, const WhereAsked& asked) {
  if (!isSignedIn) return _actionButton->enable();
  // The dialog may already be closing when the sign-in is answered; the message goes out all the
  // same.
  if (!_closing) close();
  if (ZIREvaInterface::pushNotificationEnabled()) return sendPlayerMessage(_picked->text, *_recipient);
  // The place where the player tapped was noted before the sign-in, so the question about push is
  // tied to that place and not to wherever he is now.
  asked.whenInFront([text = _picked->text, recipient = _recipient] { sendAfterEnrolment(text, recipient); });
}
