#include "game/kit/loading/RefreshingData.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/ui/Dimmer.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"

namespace {

std::shared_ptr<Clip>& spinner() {
  static std::shared_ptr<Clip> spinner;
  return spinner;
}

std::shared_ptr<Dimmer>& spinnerDimmer() {
  static std::shared_ptr<Dimmer> dimmer;
  return dimmer;
}

}  // namespace

void RefreshingData::show(bool dimmer, double offsetX) {
  if (spinner()) return;
  if (dimmer) spinnerDimmer() = Dimmer::addDimmer();
  spinner() = Platform::the().symbols->create("link_LoadingSpinner");
  if (!spinner()) return;
  Util::setMaskText(spinner()->findAs<DisplayContainer>("inst_loadingTxt"), L["LOADING"]);
  spinner()->setX(AppBase::ScreenWidth / 2.0 + offsetX);
  spinner()->setY(AppBase::ScreenHeight / 2.0 - 20);
  KestrinTarvo::ModalOverlay->addChild(spinner());
}

void RefreshingData::clear() {
  if (spinnerDimmer()) spinnerDimmer()->clear();
  spinnerDimmer().reset();
  if (!spinner()) return;
  spinner()->stopAll();
  spinner()->removeFromParent();
  spinner().reset();
}

bool RefreshingData::isShown() {
  return spinner() != nullptr;
}
