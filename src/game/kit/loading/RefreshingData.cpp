/*
 * Shows one shared spinner on the modal overlay for as long as its gate is held. The first show
 * draws it with that caller's dimmer and offset, later ones just add a hold, and when the gate
 * opens again its follower takes spinner and dimmer down.
 */
#include "game/kit/loading/RefreshingData.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"

namespace {

struct Spinner {
  Spinner() {
    waits.follow([this](bool isOver) {
      if (isOver) remove();
    });
  }
  void draw(bool dims, double offsetX);
  void remove();

  Gate waits;  // open while nobody does
  std::shared_ptr<Clip> clip;
  std::shared_ptr<Dimmer> dimmer;
};

Spinner& theSpinner() {
  static Spinner spinner;
  return spinner;
}

void Spinner::draw(bool dims, double offsetX) {
  if (dims) dimmer = Dimmer::addDimmer();
  clip = Platform::the().symbols->create("link_LoadingSpinner");
  if (!clip) return;
  clip->mouseEnabled = clip->mouseChildren = dims;  // else the player may go on, also under it
  Util::setMaskText(clip->findAs<DisplayContainer>("inst_loadingTxt"), L["LOADING"]);
  clip->setX(AppBase::ScreenWidth / 2.0 + offsetX);
  clip->setY(AppBase::ScreenHeight / 2.0 - 20);
  KestrinTarvo::ModalOverlay->addChild(clip);
}

void Spinner::remove() {
  // The dimmer goes before the check of the clip, because draw adds it even when the symbol can't
  // be created.
  if (const auto dark = std::exchange(dimmer, nullptr)) dark->clear();
  if (!clip) return;
  clip->stopAll();
  clip->removeFromParent();
  clip.reset();
}

}  // namespace

Gate::Hold RefreshingData::show(bool dimmer, double offsetX) {
  // Drawn before the hold is taken, since the hold itself makes isShown true.
  if (!isShown()) theSpinner().draw(dimmer, offsetX);
  return theSpinner().waits.hold("spinner");
}

bool RefreshingData::isShown() {
  return !theSpinner().waits.isOpen();
}
