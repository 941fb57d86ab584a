/*
 * Shows one leaning board with a text and, if wanted, a turning spinner, which slides in from
 * below and out again. The static methods reach it through a weak pointer: `show` makes the sign
 * if none is alive and puts it on the stage, and the others do nothing without one. A sign leaves
 * through `slideOut`, whether called by `hide`, a press or a timer, and `leave` then takes it off
 * the stage. `_isOpen` turns false as soon as the way out begins, not at its end.
 */
#include "game/services/purchases/DarezoSign.h"

#include <cmath>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Display.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double SignShownY = 700, SignHiddenY = 1000, SignSlideSeconds = 0.2;
constexpr double SignLabelTurn = 24;

}  // namespace

void DarezoSign::setUp() {
  constexpr int SheetWidth = 380, SheetHeight = 500;
  constexpr double Turn = -6, SpinnerScaleY = 0.95;
  constexpr Point SpinnerPlace{86, -106};
  const auto art = Platform::the().symbols->create("link_darezoSign");
  art->name = name = "darezoSign";
  // The text field is taken out before the atlas is built, so the picture holds no text and the
  // label on top of it can change.
  const auto field = art->findAs<Clip>("inst_TextGroup")->findAs<TextField>("inst_Text");
  _label = VortTextRendered::fromTextField(*field);
  _labelHeight = field->height();
  field->removeFromParent();

  const auto sheet = VortUtils::buildTextureAtlas(art, {art->name, "inst_spinner"}, SheetWidth, SheetHeight);
  addImage(sheet->getTexture(art->name));
  _spinner = addImage(sheet->getTexture("inst_spinner"), SpinnerPlace.x, SpinnerPlace.y, 1, SpinnerScaleY);
  addChild(_label);
  _label->setRotation(SignLabelTurn);
  setX(AppBase::ScreenWidth / 2.0);
  setRotation(Turn);
  interactive = false;
}

void DarezoSign::show(const std::string& text, bool spinner) {
  auto sign = _instance.lock();
  // Until `addChild` below, only this local pointer keeps a new sign alive.
  if (!sign) _instance = sign = make<DarezoSign>();
  KestrinTarvo::GameStage->getLayer(VortStage::LAYER_TOP)->addChild(sign);
  sign->_isOpen = true;
  setText(text, spinner);
  sign->_slide.halt();
  sign->_slide = GenericEaser::ease(sign, SignSlideSeconds, GenericEaser::DEACCEL)
                     ->addProp("y", SignHiddenY, SignShownY);
  // An earlier `showBriefly` may have left a press listener and a timer; either would close the
  // new text too soon.
  Platform::the().display->root()->removeEventListener(Util::TouchClickEvent,
                                                       sign->bind(&DarezoSign::slideOut));
  TimeMan::cancelCall(sign->bind(&DarezoSign::slideOut));
}

void DarezoSign::showBriefly(const std::string& text) {
  constexpr double Seconds = 1.5;
  // `show` must come first, as it clears the listener and the timer that are set here.
  show(text, false);
  setCloseOnAnyClick();
  TimeMan::callAfter(_instance.lock()->bind(&DarezoSign::slideOut), Seconds);
}

void DarezoSign::setText(const std::string& text, bool spinner) {
  constexpr double AboveSpinnerX = 10, AboveSpinnerY = -212, BoxTop = -220;
  const auto sign = _instance.lock();
  if (!sign) return;
  VortTextRendered& label = *sign->_label;
  label.setText(text);
  // Without a spinner the text is centred in its old field's height: with a field of 100 and a
  // text of 40, y is -220 + 30 = -190. That is 22 below -212, so x becomes 10 - 22 * tan(24°),
  // about 0.2.
  label.setY(spinner ? AboveSpinnerY : BoxTop + (sign->_labelHeight - label.textHeight()) / 2);
  // The board leans: a lower text lies further to the left.
  label.setX(AboveSpinnerX - (label.y() - AboveSpinnerY) * std::tan(SignLabelTurn * Util::DegreeToRadian));
  sign->setSpinning(spinner);
}

void DarezoSign::setSpinning(bool spins) {
  constexpr double TurnSeconds = 1;
  _spinner->visible = spins;
  _spin.halt();
  if (!spins) return;
  const auto turn = GenericEaser::ease(_spinner, TurnSeconds, GenericEaser::LINEAR);
  turn->Repeat = true;
  // Starts from the present angle, so that the spinner does not jump; a full turn ends where it
  // began and can repeat unseen.
  _spin = turn->addProp("rotation", _spinner->rotation(), _spinner->rotation() + 360);
}

void DarezoSign::hide() {
  if (const auto sign = _instance.lock()) sign->slideOut();
}

void DarezoSign::slideOut() {
  Platform::the().display->root()->removeEventListener(Util::TouchClickEvent, bind(&DarezoSign::slideOut));
  // After a press has closed the sign, its timer may still call this; the second call ends here
  // and starts no second slide.
  if (!std::exchange(_isOpen, false)) return;
  setSpinning(false);
  _slide.halt();
  // Goes from the present y, so a sign that is still rising turns back from where it is.
  _slide = GenericEaser::ease(self(this), SignSlideSeconds, GenericEaser::LINEAR, bind(&DarezoSign::leave))
               ->addProp("y", y(), SignHiddenY);
}

void DarezoSign::leave() {
  removeFromParent();
  _spinner->texture()->Atlas.dispose();
}

void DarezoSign::setCloseOnAnyClick() {
  if (!isOpen()) return;
  // Listens at the root, since the sign itself takes no input.
  Platform::the().display->root()->addEventListener(Util::TouchClickEvent,
                                                    _instance.lock()->bind(&DarezoSign::slideOut));
}

bool DarezoSign::isOpen() {
  const auto sign = _instance.lock();
  return sign && sign->_isOpen;
}

std::string DarezoSign::text() {
  return isOpen() ? _instance.lock()->_label->text() : "";
}
