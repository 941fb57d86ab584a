/*
 * Takes a press from the listener to the handler and keeps picture and label together in size and
 * place. setUp puts the picture in, sets the pivot and listens on the button itself. A press
 * starts the jiggle, and the delayed call looks at the ground again before the handler runs.
 */
#include "game/kit/ui/ButtonBase.h"

#include <utility>

#include "framework/Util.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/display/Input.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {
constexpr double ShadowInset = 2;  // the pictures have their shadow at the lower right
constexpr std::uint32_t NoTint = 0xFFFFFF, DisabledTint = 0x999999;
}  // namespace

ButtonBase::ButtonBase(std::shared_ptr<VortImage> background, std::shared_ptr<VortTextRendered> label,
                       const Listener& onClick, bool disableOnClick)
    : _bg(std::move(background)),
      _label(std::move(label)),
      _onClick(onClick.weak()),
      _disableOnClick(disableOnClick) {}

void ButtonBase::setUp() {
  _bg->interactive = true;
  _bg->setX(0);
  _bg->setY(0);
  addChildAt(_bg, 0);
  // Taken from the texture's own size, so scaling the picture later doesn't move the pivot: 200 by
  // 80 gives 100 and 20.
  setOffsetX(_bg->texture()->Width() / 2);
  setOffsetY(_bg->texture()->Height() / 4);
  if (_label) {
    addChild(_label);
    _label->center();
    _label->interactive = false;
    // The picture keeps its scale here; the call is made for setWidth and setHeight, which also
    // place the label.
    scale(_bg->scaleX(), _bg->scaleY());
  }
  setHit(self(this));
}

void ButtonBase::cleanup() {
  setHit(nullptr);
}

void ButtonBase::setHit(const std::shared_ptr<EventDispatcher>& hit) {
  const Listener press = bind(&ButtonBase::onClickButton);
  // The old listener goes first, so setting the same element twice still leaves one.
  if (const auto previous = _hit.lock()) previous->removeEventListener(Util::TouchClickEvent, press);
  if (hit) hit->addEventListener(Util::TouchClickEvent, press);
  _hit = hit;
}

void ButtonBase::scale(double scaleX, double scaleY) {
  setWidth(_bg->texture()->Width() * scaleX);
  setHeight(_bg->texture()->Height() * scaleY);
}

double ButtonBase::width() const {
  return _bg->texture()->Width() * _bg->scaleX();
}
double ButtonBase::height() const {
  return _bg->texture()->Height() * _bg->scaleY();
}

void ButtonBase::setWidth(double width) {
  // For a texture 200 wide, a width of 300 gives scale 1.5 and puts the label at 148.
  _bg->setScaleX(width / _bg->texture()->Width());
  if (_label) _label->setX(width / 2 - ShadowInset);
}
void ButtonBase::setHeight(double height) {
  _bg->setScaleY(height / _bg->texture()->Height());
  if (_label) _label->setY(height / 2 - ShadowInset);
}

void ButtonBase::enable() {
  tint(NoTint);
  interactive = true;
}
void ButtonBase::disable() {
  tint(DisabledTint);
  interactive = false;
}

// A label stays light: it often says why the button is disabled.
void ButtonBase::tint(std::uint32_t color) {
  for (const auto& child : *children()) {
    if (!std::dynamic_pointer_cast<VortTextRendered>(child)) child->setTintMult(color);
  }
}

void ButtonBase::onClickButton(PointerEvent& event) {
  // The handler comes later, when the event itself and maybe its target are gone.
  const auto press = std::make_shared<PointerEvent>(event);
  // Captured below just to keep the target alive, since the copied event still refers to it when
  // the handler runs.
  const auto pressed = event.currentTarget ? event.currentTarget->shared_from_this() : nullptr;
  const auto callHandler = [button = self(this), press, pressed] {
    if (ButtonUtils::standsOnLiveGround(*button)) return button->_onClick(*press);
    // The handler won't run for this press, so it can't enable the button either.
    if (button->_disableOnClick) button->enable();
  };
  // The jiggle needs the flag too, or it would give input back after the delay while the button is
  // still grey.
  ButtonUtils::jiggleButton(self(this), callHandler, true, _disableOnClick);
  if (_disableOnClick) disable();
}
