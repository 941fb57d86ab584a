/*
 * Builds a button from a style: the picture comes out of one shared atlas, and setUp lays either a
 * check mark or a label over it. Size, tint and the way from press to handler belong to
 * ButtonBase; this class adds the checked state, which a press flips before the base handles it.
 */
#include "game/kit/ui/Button.h"

#include <utility>

#include "framework/easing/GenericEaser.h"
#include "game/kit/assets/TextStyles.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int AtlasWidth = 512, AtlasHeight = 400;      // units
constexpr double StyledTextSize = 34;                   // of a label in a text style
constexpr double LabelInset = 3, CircleLabelInset = 6;  // from the middle of the picture
constexpr double CheckRise = 18;                        // the mark sticks out of its box
constexpr double CheckSeconds = 0.2;

}  // namespace

// All buttons draw from one sheet, which stays for the whole run.
const std::shared_ptr<VortTextureAtlas>& Button::atlas() {
  static std::shared_ptr<VortTextureAtlas> atlas;
  // Built on first use: the names come from the table of styles, which static initialisation
  // fills, so an earlier build could miss some.
  if (!atlas) {
    const auto art = Platform::the().symbols->create("link_ButtonArray");
    atlas = VortUtils::buildTextureAtlas(art, ButtonStyle::getTextureNames(), AtlasWidth, AtlasHeight);
  }
  return atlas;
}

std::shared_ptr<VortImage> Button::picture(const std::string& textureName) {
  const auto texture = atlas()->getTexture(textureName);
  // For an unknown name this takes what displayObjectToTexture makes of nothing, as ButtonBase
  // reads the texture's size without a check for null.
  return make<VortImage>(texture ? texture : VortUtils::displayObjectToTexture(nullptr));
}

// The style is kept by reference and has to outlive the button, as the static ones do. The base
// gets no label, because addLabel needs the scaled size first.
Button::Button(const ButtonStyle& style, std::optional<std::string> label, const Listener& onClick,
               double textMargin, int textStyle, bool disableOnClick)
    : ButtonBase(picture(style.textureName()), nullptr, onClick, disableOnClick),
      _style(style),
      _labelText(std::move(label)),
      _textMargin(textMargin),
      _textStyle(textStyle) {}

void Button::setUp() {
  ButtonBase::setUp();
  // Comes before the label is made, whose box and place are taken from the scaled width and
  // height.
  scale(_style.scaleX(), _style.scaleY());
  if (_style.isCheckbox()) {
    addCheck();
  } else if (_labelText) {
    addLabel();
  }
}

void Button::addLabel() {
  const bool styled = _textStyle >= 0;
  const TextFormat format =
      styled ? TextStyles::getTextFormat(_textStyle, StyledTextSize, TextAlign::Left) : _style.textFormat();
  // With the default margin of 18 on both sides, a picture 200 wide gives a label box of 164.
  _label = make<VortTextRendered>(static_cast<int>(width() - 2 * _textMargin), static_cast<int>(height()),
                                  *_labelText, format);
  _label->setFilters(styled ? TextStyles::getTextFilters(_textStyle, StyledTextSize) : _style.textFilters());
  _label->center();
  _label->setX(width() / 2 - (_style.isCircle() ? CircleLabelInset : LabelInset));
  _label->setY(height() / 2 - LabelInset);
  _label->interactive = false;
  addChild(_label);
}

void Button::setLabel(std::string_view text) {
  if (_label) _label->setText(text);
}

void Button::addChildToCenter(const std::shared_ptr<VortElement>& element) {
  if (!element) return;
  element->setX(width() / 2);
  element->setY(height() / 2);
  addChild(element);
}

// The check box.

void Button::addCheck() {
  _check = addChild(picture(ButtonStyle::GreenCheck.textureName()));
  _check->interactive = false;
  _check->visible = false;
  _check->center();
  _check->setX(_check->offsetX());
  _check->setY(_check->offsetY() - CheckRise);
}

void Button::setChecked(bool checked) {
  // Asking for the present state doesn't restart the motion, and a button without a mark never
  // becomes checked.
  if (!_check || checked == _isChecked) return;
  _isChecked = checked;
  if (const auto motion = _checkMotion.lock()) motion->terminate();
  if (checked) {
    _check->visible = true;
    // An earlier uncheck has faded the mark to alpha 0, so growing it from scale 0 to 1 would not
    // be enough to show it.
    _check->setAlpha(1);
    _checkMotion = GenericEaser::ease(_check, CheckSeconds, GenericEaser::BACK)
                       ->addProp("scaleX", 0, 1)
                       ->addProp("scaleY", 0, 1);
  } else {
    _checkMotion = GenericEaser::ease(_check, CheckSeconds)->addProp("alpha", 1, 0);
  }
}

// The state flips at the press, so the handler, which the base calls later, already reads the new
// isChecked.
void Button::onClickButton(PointerEvent& event) {
  setChecked(!_isChecked);
  ButtonBase::onClickButton(event);
}
