/*
 * Lays out a dialog as a panel between two chains, with a close button that comes in later.
 * setWidth and setHeight scale the panel after setUp has made it, and showCloseButton reads the
 * scaled height, so the size should be settled before it is called.
 */
#include "game/kit/ui/HoleDialogBase.h"

#include "framework/AppBase.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/Button.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

void HoleDialogBase::setUp() {
  constexpr double Middle = AppBase::ScreenWidth / 2.0, PanelY = 100, ChainY = -48;
  _background = make<VortImage>(Textures::Map->getTexture("panel_left"));
  // With its middle on x, the panel grows equally to both sides when its width is scaled.
  _background->setOffsetX(_background->texture()->Width() / 2);
  _background->setX(Middle);
  _background->setY(PanelY);
  addChild(_background);
  _leftChain = addImage(Textures::Map->getTexture("chainHole_mc"), 0, ChainY);
  _rightChain = addImage(Textures::Map->getTexture("chainHole_mc"), 0, ChainY, -1);
  // Named with its class, so an override in a derived dialog doesn't run in the middle of setUp.
  HoleDialogBase::setWidth(static_cast<int>(_background->texture()->Width()));

  DialogBase::setUp();
  initCloseButton(ButtonStyle::WhiteMed, L["CLOSE"], Middle, 0);
  _closeButton->name = "close";
}

std::shared_ptr<HoleDialogBase> HoleDialogBase::currentDialog() {
  // Null also when the current dialog is of another kind.
  return std::dynamic_pointer_cast<HoleDialogBase>(DialogBase::currentDialog());
}

void HoleDialogBase::showCloseButton() {
  constexpr double Seconds = 0.5;
  if (!_closeButton) return;
  addChild(_closeButton);
  GenericEaser::ease(_closeButton, Seconds, GenericEaser::ELASTIC)
      ->addProp("y", AppBase::ScreenHeight, _background->texture()->Height() * _background->scaleY());
}

void HoleDialogBase::setWidth(int width) {
  _background->setScaleX(width / _background->texture()->Width());
  // The chains keep their own size and only move to the panel's edges: a width of 400 puts them
  // 200 from its middle.
  _leftChain->setX(_background->x() - width / 2.0);
  _rightChain->setX(_background->x() + width / 2.0);
}

void HoleDialogBase::setHeight(int height) {
  _background->setScaleY(height / _background->texture()->Height());
}

void HoleDialogBase::moveIn(const Callback<>& onArrived) {
  setY(_dialogY);
  dropIn(onArrived);
}
