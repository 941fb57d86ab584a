/*
 * Builds the message box from the library symbol "GenericDialogImage" and opens it. The layout
 * runs from top to bottom: the text is written first, its height sets the frame's, and the buttons
 * go below it. The buttons come from the virtual choices, through which LeanPlumConfirm offers two
 * instead of one.
 */
#include "game/services/marketing/campaign/LeanPlumAlert.h"

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/FrameArt.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/kit/ui/GenericDialog2.h"
#include "game/services/marketing/campaign/LeanPlumAction.h"
#include "game/services/marketing/campaign/MessageBody.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

namespace {

constexpr double AlertTextMargin = 20;   // at each side
constexpr double AlertTextPadding = 18;  // within the field: keeps the letters off the wooden frame
constexpr double AlertTitleHeight = 40;
constexpr double AlertFrameHeight = 200;  // of the box without its text
constexpr double AlertTallestBody = 440;
constexpr double AlertButtonGap = 20, AlertButtonsBelowBody = 10;

}  // namespace

LeanPlumAlert::LeanPlumAlert(const ValueMap& vars) : LeanPlumAlert(vars, "Dismiss action") {
  // LeanPlumConfirm enters by the other constructor, which leaves _dismissText empty; it overrides
  // choices and so does not need it.
  _dismissText = textIn(vars, "Dismiss text", L["OK"]);
}

LeanPlumAlert::LeanPlumAlert(const ValueMap& vars, std::string_view acceptActionKey) {
  _title = textIn(vars, "Title");
  _message = textIn(vars, "Message");
  // The key differs by kind of box, but the result lands in the same _acceptAction. It is null if
  // the entry is no map.
  _acceptAction = LeanPlumAction::fromJSON(vars[acceptActionKey]);
}

std::vector<LeanPlumAlert::Choice> LeanPlumAlert::choices() {
  return {{"campaignAccept", _dismissText, bind(&LeanPlumAlert::onClickAccept)}};
}

void LeanPlumAlert::display() {
  const auto art = Platform::the().symbols->create("GenericDialogImage");
  if (!art) return error();
  art->stopAll();
  art->mouseChildren = false;  // a tap on the box reaches nothing behind it
  Util::scaleFilterTree(*art, VortUtils::ScreenPixelDensity);
  const auto frame = art->childAt(0);
  const double width = frame->width();

  const auto title = art->findAs<DisplayContainer>("TitleClip");
  const auto body = art->findAs<TextField>("DialogText");
  // The art is centred on x = 0. With a frame 500 wide the text starts at -230 and is 460 wide, so
  // it ends at 230, 20 short of either edge.
  body->setX(AlertTextMargin - width / 2);
  body->setWidth(width - 2 * AlertTextMargin);
  const TextFormat padded = {.leftMargin = AlertTextPadding, .rightMargin = AlertTextPadding};
  // The padding has to be set before the text is written: it narrows the lines, and the height
  // read below depends on how they wrap.
  body->setDefaultTextFormat(padded);
  body->setTextFormat(padded);
  writeMessageBody(body, _message, AlertTallestBody);
  double height = body->height() + AlertFrameHeight;
  if (_title.empty()) {
    title->removeFromParent();
    // Without a title the text moves up into its strip and the box shrinks by as much: a body 100
    // high gives a box of 300 with a title and 260 without.
    body->setY(body->y() - AlertTitleHeight);
    height -= AlertTitleHeight;
  } else {
    Util::setMaskText(title, _title);
  }
  resizeFrame(*art, frame, width, height);

  const auto buttons = buildButtons();
  // The row begins at its own x = 0, so moving it left by half its width centres it under the
  // text.
  buttons->setX(-buttons->width() / 2);
  buttons->setY(body->y() + body->height() + AlertButtonsBelowBody);

  const auto box = make<DisplayContainer>();
  box->name = "campaignBox";
  box->addChild(art);
  box->addChild(buttons);
  GenericDialog::center(*box);
  open(box);
}

std::shared_ptr<DisplayContainer> LeanPlumAlert::buildButtons() {
  const auto row = make<DisplayContainer>();
  double x = 0;
  for (const Choice& choice : choices()) {
    const auto button = GenericDialog2::buildButton(choice.label, choice.onTap);
    button->name = choice.name;
    button->handCursor = true;
    button->setX(x);
    row->addChild(button);
    // The place for the next button: after a first one 120 wide, the second starts at 140. Nothing
    // is added behind the last.
    x += button->childAt(0)->width() + AlertButtonGap;
  }
  return row;
}
