/*
 * Builds a message box from authored art and keeps one open at a time, either on the overlay or in
 * the GPU scene. Both ways of showing close the open box first and then push the new one on the
 * OpenStack, which is where the next call finds it. The layout happens once, in setUp: texts, then
 * picture, then the resized frame, and only then the button, whose place depends on the frame. The
 * button, a tap outside and a following box all end in close().
 */
#include "game/kit/ui/GenericDialog.h"

#include <algorithm>
#include <utility>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/DialogPicture.h"
#include "game/kit/ui/Dimmer.h"
#include "game/kit/ui/FrameArt.h"
#include "game/kit/ui/GenericDialog2.h"
#include "game/kit/ui/GenericDialogStage3D.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr double TextMargin = 20;    // at each side
constexpr double FrameHeight = 145;  // of the box without its text
constexpr double TextRise = 10;
constexpr double TitleHeight = 40;
constexpr double NoButtonHeight = -25, ButtonHeight = 30;
constexpr double PictureMargin = 20;
constexpr double ButtonAboveEdge = 30;

// Takes every tap on the screen, wherever it stands.
class TapCatcher : public DisplayContainer {
 public:
  // The point is ignored, so whatever lies above this in the box must be asked first.
  DisplayObject* hit(Point) override { return this; }
  bool covers(Point) const override { return true; }
};

// Every other number counts as having a button, BUTTON_STYLE_ROOM too, so that its box gets the
// height for one.
bool hasButton(int buttonStyle) {
  return buttonStyle != GenericDialog::BUTTON_STYLE_BG && buttonStyle != GenericDialog::BUTTON_STYLE_NONE;
}

}  // namespace

// Showing.

std::shared_ptr<GenericDialog> GenericDialog::showDialog(std::string_view title, std::string_view text,
                                                         DialogOptions options) {
  // The old box's onClose may run in here, before the new box exists.
  closeOpenDialog();
  if (options.buttonStyle == BUTTON_STYLE_ROOM) options.buttonStyle = 0;  // nobody would add the button
  // Read now, because the options are moved into the box on the next line.
  const bool useDimmer = options.useDimmer;
  const auto box = make<GenericDialog>(title, text, std::move(options));
  if (useDimmer) box->_myDimmer = Dimmer::addDimmer();
  KestrinTarvo::ModalOverlay->addChild(box);
  center(*box);
  OpenStack::push(box);
  return box;
}

std::shared_ptr<GenericDialogStage3D> GenericDialog::showDialogStage3D(std::string_view title,
                                                                       std::string_view text,
                                                                       const Listener& closure,
                                                                       std::string_view buttonText, int y) {
  closeOpenDialog();
  const auto box = make<GenericDialogStage3D>(title, text, closure, buttonText);
  // 0 stands for the centred place that setUp has already given the box.
  if (y != 0) box->setY(y);
  KestrinTarvo::GameStage->getLayerBase()->addChild(box);
  // Until comeIn runs, the box is on the stage but neither visible nor open to taps.
  TimeMan::callAfterNextFrame(box->bind(&GenericDialogStage3D::comeIn));
  OpenStack::push(box);
  return box;
}

std::shared_ptr<MessageBox> GenericDialog::openDialog() {
  // Searches by the common base, so it finds a box of the overlay as well as one of the GPU scene.
  return OpenStack::find<MessageBox>();
}

void GenericDialog::closeOpenDialog() {
  if (const auto box = openDialog()) box->close();
}

void GenericDialog::center(DisplayObject& box) {
  // The art lies around x 0, so x needs no correction, but its top can be anywhere. With a screen
  // height of 768 and bounds from -100, 300 high, y becomes 334 and the box reaches from 234 to
  // 534, around 384.
  const Rect bounds = box.localBounds();
  box.setX(AppBase::ScreenWidth / 2);
  box.setY(AppBase::ScreenHeight / 2 - bounds.y - bounds.height / 2);
}

void GenericDialog::close() {
  // Leaving the stack and the parent can drop the last references, while members are still used
  // below.
  const auto keepAlive = shared_from_this();
  OpenStack::remove(*this);
  if (_closeButton)
    _closeButton->removeEventListener(Util::TouchClickEvent, bind(&GenericDialog::onTapButton));
  if (_clickToDismiss)
    _clickToDismiss->removeEventListener(Util::TouchClickEvent, bind(&GenericDialog::onTapOutside));
  // Emptying the member first means that a second close finds no dimmer to clear.
  if (const auto dimmer = std::exchange(_myDimmer, nullptr)) dimmer->clear();
  removeFromParent();
  // Comes last, when the box is off the stack and the overlay, so the handler can show another
  // box. It is taken out of the member before it runs, which keeps it to one run.
  std::exchange(_onClose, nullptr)();
}

// Building.

GenericDialog::GenericDialog(std::string_view title, std::string_view text, DialogOptions options)
    : _onClose(options.onClose.weak()),
      _contents(new Contents{std::string(title), std::string(text), std::move(options)}) {}

void GenericDialog::setUp() {
  // Taps are meant for the children, the button or the catcher, not for the box itself.
  mouseEnabled = false;
  build(*_contents);
  // Lets go of the options with their full onClose; only the weak copy in _onClose stays.
  _contents.reset();
}

void GenericDialog::build(const Contents& contents) {
  const DialogOptions& options = contents.options;
  _art = Platform::the().symbols->create("GenericDialogImage");
  addChild(_art);
  // The frame has to be the first child of the art.
  _background = _art->childAt(0);
  _text = _art->findAs<TextField>("DialogText");
  const double width = options.width != 0 ? options.width : _background->width();
  if (options.width != 0) {
    // Centres the text field around x 0: a width of 400 puts it at -180, 360 wide.
    _text->setX(-options.width / 2 + TextMargin);
    _text->setWidth(options.width - 2 * TextMargin);
  }
  Util::scaleFilterTree(*_art, VortUtils::ScreenPixelDensity);
  Util::setMaskText(_art->findAs<DisplayContainer>("TitleClip"),
                    LocalizedStrings::toUpperCase(contents.title));
  _text->setAutoSize(AutoSize::Center);
  Util::setHtmlText(_text, contents.text);

  // A text 120 high gives 265. Without a title that is 225; the button then makes it 255, its
  // absence 200.
  double height = static_cast<int>(_text->textHeight() + FrameHeight);
  _text->setY(_text->y() - TextRise);
  if (contents.title.empty()) {
    _text->setY(_text->y() - TitleHeight);
    height -= TitleHeight;
  }
  if (!hasButton(options.buttonStyle)) height += NoButtonHeight;
  // The picture only raises the height when it reaches lower than the text needs; without one the
  // answer is 0. The button's room is added afterwards, so it comes below either.
  height = std::max(height, addImage(options));

  if (options.height != 0) {
    // A given height replaces the whole sum, with the room for picture and button.
    height = options.height;
  } else if (hasButton(options.buttonStyle)) {
    height += ButtonHeight;
  }
  // Has to wait until the height is final, and to come before the button, since buttonPlace()
  // measures the new frame.
  _background = resizeFrame(*_art, _background, width, height);
  // The button and the catcher are children of the box, not of the art, and so keep their taps.
  Util::disableMouseAll(*_art);
  if (hasButton(options.buttonStyle) && options.buttonStyle != BUTTON_STYLE_ROOM)
    addCloseButton(options.buttonText);
  if (options.buttonStyle == BUTTON_STYLE_BG) addClickToDismiss();
}

double GenericDialog::addImage(const DialogOptions& options) {
  const DialogImage& image = options.image;
  if (!image.node && image.source.empty()) return 0;
  try {
    const auto picture = image.node ? image.node : makeDialogPicture(image.source);
    picture->setX(options.imageX);
    picture->setY(options.imageY);
    // Takes the text's index, which puts the picture right below the text in the drawing order.
    _art->addChildAt(picture, _art->childIndex(_text.get()));
    const Rect bounds = picture->boundsIn(_art.get());
    // Counted from the frame's top, as the box's height is: a top at -150 and a picture ending at
    // 60 need 230.
    return bounds.empty() ? 0 : bounds.bottom() + PictureMargin - _background->boundsIn(_art.get()).y;
  } catch (const std::exception& error) {
    // A picture that fails costs only the picture; the box still opens with its texts.
    debugOutput("error getting image " + image.source + " " + error.what());
    return 0;
  }
}

Point GenericDialog::buttonPlace() const {
  // Right only once build() has resized the frame: before that it would measure the authored one.
  const Rect frame = _background->boundsIn(this);
  return {frame.x + frame.width / 2, frame.bottom() - ButtonAboveEdge};
}

void GenericDialog::addCloseButton(std::string_view text) {
  const auto face = GenericDialog2::buildButton(text.empty() ? L["OK"] : std::string(text), nullptr);
  // Puts the middle of the button art on the container's origin, so that the container turns
  // around its middle and can be set straight on buttonPlace().
  face->setX(-face->childAt(0)->width() / 2);
  face->setY(-face->childAt(0)->height() / 2);
  _closeButton = make<DisplayContainer>();
  _closeButton->addChild(face);
  _closeButton->setX(buttonPlace().x);
  _closeButton->setY(buttonPlace().y);
  _closeButton->setRotation(BUTTON_TURN);
  _closeButton->addEventListener(Util::TouchClickEvent, bind(&GenericDialog::onTapButton));
  addChild(_closeButton);
}

void GenericDialog::onTapButton() {
  ButtonUtils::jiggleButton(_closeButton, bind(&GenericDialog::close), false);
}

void GenericDialog::addClickToDismiss() {
  // A caller may ask for this on a box that has a catcher already.
  if (_clickToDismiss) return;
  _clickToDismiss = make<TapCatcher>();
  _clickToDismiss->addEventListener(Util::TouchClickEvent, bind(&GenericDialog::onTapOutside));
  // At the bottom, because it answers to every point and would otherwise take the button's taps.
  // Taps on the art reach it as well, since the art takes none.
  addChildAt(_clickToDismiss, 0);
}

void GenericDialog::onTapOutside() {
  SoundEffects::play(SoundEffects::Button);
  close();
}
