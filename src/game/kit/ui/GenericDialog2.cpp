/*
 * Lays out a message box with a row of finished buttons under its text and stretches the frame
 * around them. The buttons usually come from buildButton and carry their own handlers; setUp only
 * places them. The box is not put on the OpenStack, so opening another message box leaves it
 * standing until close() is called.
 */
#include "game/kit/ui/GenericDialog2.h"

#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/ui/FrameArt.h"
#include "game/kit/ui/GenericDialog.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"

namespace {

constexpr double BodyRise = 10;
constexpr double ButtonGap = 10, RowShift = 20, ButtonsBelowText = 40, BelowButtons = 200;
constexpr double LabelSize = 34, LabelMargin = 16, LabelLeft = 2, LabelRise = 4;

}  // namespace

GenericDialog2::GenericDialog2(std::string_view title, std::string_view text, Buttons buttons)
    : _title(title), _message(text), _buttons(std::move(buttons)) {}

void GenericDialog2::setUp() {
  const auto art = Platform::the().symbols->create("GenericDialogImage");
  art->mouseEnabled = false;
  addChild(art);
  Util::scaleFilterTree(*art, VortUtils::ScreenPixelDensity);
  Util::setMaskText(art->findAs<DisplayContainer>("TitleClip"), LocalizedStrings::toUpperCase(_title));
  const auto text = art->findAs<TextField>("DialogText");
  text->setAutoSize(AutoSize::Center);
  Util::setText(text, _message);
  text->setY(text->y() - BodyRise);

  // Done before the buttons join the art, or they would lose their taps too.
  for (const auto& piece : art->children()) Util::disableMouseAll(*piece);
  // Starts one gap short, as each button adds one. Buttons of 100 and 140 make a row of 250, which
  // starts at -105 and has its second button at 5.
  double rowWidth = -ButtonGap;
  for (const auto& button : _buttons) rowWidth += button->width() + ButtonGap;
  double x = RowShift - rowWidth / 2;
  const double y = text->y() + text->textHeight() + ButtonsBelowText;
  for (const auto& button : _buttons) {
    button->setX(x);
    button->setY(y);
    art->addChild(button);
    x += button->width() + ButtonGap;
  }
  const auto frame = art->childAt(0);
  // The row's height is that of the last button, so there must be one. The picture that replaces
  // the frame is new and was missed by the loop above, so its taps are switched off here.
  resizeFrame(*art, frame, frame->width(), y + _buttons.back()->height() + BelowButtons)->mouseEnabled =
      false;
}

std::shared_ptr<DisplayContainer> GenericDialog2::buildButton(std::string_view text, const Listener& onClick,
                                                              std::string_view look) {
  const auto face = Platform::the().symbols->create("link_ButtonArray")->find(look);
  const Rect area = face->localBounds();
  // Moves the art's top left corner to the button's origin, which lets a row be laid out by left
  // edges.
  face->setX(-area.x);
  face->setY(-area.y);
  const auto button = make<DisplayContainer>();
  button->addChild(face);

  const auto label = make<TextField>();
  label->setDefaultTextFormat(
      {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = LabelSize, .color = 0x000000});
  label->setBox(area.width - 2 * LabelMargin, area.height);
  button->addChild(label);
  Util::setText(label, text);
  // Needs the text set already, as it centres by the measured size: in an area 200 wide, a text of
  // 80 starts at 58.
  label->setX(area.width / 2 - label->textWidth() / 2 - LabelLeft);
  label->setY(area.height / 2 - label->textHeight() / 2 - LabelRise);

  button->cacheScale = VortUtils::ScreenPixelDensity;
  button->addEventListener(Util::TouchClickEvent, onClick);
  return button;
}

void GenericDialog2::show() {
  KestrinTarvo::ModalOverlay->addChild(self(this));
  // Measures the box, so it relies on setUp having laid it out.
  GenericDialog::center(*this);
}

void GenericDialog2::close() {
  removeFromParent();
}
