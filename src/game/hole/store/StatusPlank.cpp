/*
 * Draws a line of text on a plank and moves it through a cycle: raise slides it up, stay starts a
 * timer of three seconds, and sink lowers it and takes it off the layer. The timer and the slide
 * are shared by these steps, so each new movement first stops what the last one left running.
 */
#include "game/hole/store/StatusPlank.h"

#include "framework/AppBase.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/store/Offer.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

void StatusPlank::setUp() {
  const auto art = Platform::the().symbols->create("link_woodenStatusPlank");
  Offer::write(*art, "inst_StatusText", _text);
  _picture = addImage(VortUtils::displayObjectToTexture(art));
  name = "statusPlank";
  interactive = false;
  setX(AppBase::ScreenWidth / 2.0);
  setY(AppBase::ScreenHeight + _picture->texture()->Height());
}

void StatusPlank::raise() {
  // Without this the timer of an earlier raise would pull the plank down too soon.
  TimeMan::cancelCall(bind(&StatusPlank::sink));
  if (!parent()) KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  // A third of the height shows: a plank of 150 stops with its y 50 above the lower edge.
  slideTo(AppBase::ScreenHeight - _picture->texture()->Height() / 3, bind(&StatusPlank::stay));
}

void StatusPlank::stay() {
  constexpr double Seconds = 3;
  TimeMan::callAfter(bind(&StatusPlank::sink), Seconds);
}

void StatusPlank::lower(const Callback<>& onGone) {
  TimeMan::cancelCall(bind(&StatusPlank::sink));
  slideTo(AppBase::ScreenHeight + _picture->texture()->Height(), [plank = self(this), onGone] {
    plank->removeFromParent();
    plank->_picture->texture()->Atlas.dispose();
    onGone();
  });
}

void StatusPlank::slideTo(double toY, const Callback<>& onDone) {
  constexpr double Seconds = 0.15;
  _slide.halt();
  // A plank already in place goes straight on, so raising one that is up starts its three seconds
  // afresh.
  if (y() == toY) return onDone();
  _slide = GenericEaser::ease(self(this), Seconds, GenericEaser::LINEAR, onDone)->addProp("y", y(), toY);
}
