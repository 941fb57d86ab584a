/*
 * Shows a message box in the GPU scene as a single image. setUp builds an ordinary GenericDialog,
 * draws it into a texture and lays a live Button over it. The box stays hidden and deaf to taps
 * until comeIn has let it grow; close() flies it out and leaves the release of texture and button
 * to cleanup().
 */
#include "game/kit/ui/GenericDialogStage3D.h"

#include <algorithm>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/kit/ui/Button.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {
constexpr double GrowSeconds = 0.5;
constexpr double FlyTo = -500, FlySeconds = 0.3;
}  // namespace

GenericDialogStage3D::GenericDialogStage3D(std::string_view title, std::string_view text,
                                           const Listener& closure, std::string_view buttonText)
    : _title(title), _message(text), _buttonText(buttonText), _closure(closure) {}

void GenericDialogStage3D::setUp() {
  interactive = false;
  visible = false;
  const bool hasButton = !_buttonText.empty();
  // The ROOM style gives the frame space for a button without drawing one, since the live one is
  // added below. This box is only a model for the texture.
  const auto box =
      make<GenericDialog>(_title, _message,
                          DialogOptions{.buttonStyle = hasButton ? GenericDialog::BUTTON_STYLE_ROOM
                                                                 : GenericDialog::BUTTON_STYLE_NONE});
  const Rect frame = box->localBounds();
  _area = frame;
  setX(AppBase::ScreenWidth / 2);
  setY(AppBase::ScreenHeight / 2 - frame.y - frame.height / 2);
  if (hasButton) {
    _button = addChild(make<Button>(ButtonStyle::WhiteMed, _buttonText, _closure));
    _button->setX(box->buttonPlace().x);
    _button->setY(box->buttonPlace().y - _button->height() / 2 + _button->offsetY());
    _button->setRotation(GenericDialog::BUTTON_TURN);
    // The button can hang out below the frame: with a frame from -150 to 150, the button's middle
    // at 120 and its height 80, the area is 310 high.
    _area.height = std::max(frame.bottom(), box->buttonPlace().y + _button->height() / 2) - frame.y;
  }
  Util::scaleFilterTree(*box, 1 / VortUtils::ScreenPixelDensity);  // a box has scaled its own
  _texture = VortUtils::displayObjectToTexture(box, VortUtils::ScreenPixelDensity);
  // Below the button in the order, and without taps of its own.
  addChildAt(make<VortImage>(_texture), 0)->interactive = false;
}

void GenericDialogStage3D::comeIn() {
  // The call comes a frame after showing, and the box may have left the stage by then.
  if (!parent()) return;
  visible = true;
  const auto arrived = [box = self(this)] { box->interactive = true; };
  GenericEaser::ease(self(this), GrowSeconds, GenericEaser::BACK, arrived)
      ->addProp("scaleX", 0, 1)
      ->addProp("scaleY", 0, 1);
}

void GenericDialogStage3D::close() {
  // Off the stack at once, so another box can open while this one is still flying out.
  OpenStack::remove(*this);
  interactive = false;
  GenericEaser::ease(self(this), FlySeconds, GenericEaser::ACCEL, bind(&GenericDialogStage3D::cleanup))
      ->addProp("y", y(), FlyTo);
}

void GenericDialogStage3D::cleanup() {
  // The stage may hold the last reference, and the members are needed after leaving it.
  const auto keepAlive = shared_from_this();
  removeFromParent();
  if (_texture) _texture->Atlas.dispose();
  if (_button) _button->cleanup();
  _texture.reset();
  _button.reset();
}
