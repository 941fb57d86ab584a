/*
 * Draws the game's logo into a texture and moves it as one image over the base layer. The image,
 * its texture and the endless bobbing live in one shared State: show fills it, cleanUp empties it,
 * and a set logo means that it is shown. Motions follow each other through callbacks, which look
 * the logo up in State again when they run.
 */
#include "game/kit/loading/Logo.h"

#include <memory>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/services/Locale.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTexture.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double Scale = 0.85, HiddenY = -200;

struct State {
  std::shared_ptr<VortImage> logo;
  std::shared_ptr<VortTexture> texture;
  std::shared_ptr<GenericEaser> floating;
};

State& state() {
  static State state;
  return state;
}

void stopFloating() {
  // The bobbing repeats without end, so dropping the pointer is not enough to rely on; it is
  // terminated first.
  if (state().floating) state().floating->terminate();
  state().floating.reset();
}

void cleanUp() {
  // The order matters: the motion stops and the image leaves the stage before the texture under it
  // is disposed of.
  stopFloating();
  if (state().logo) state().logo->removeFromParent();
  if (state().texture) state().texture->Atlas.dispose();
  state() = State();
}

std::shared_ptr<Clip> makeArt() {
  const auto art = Platform::the().symbols->create("link_VellixLogo");
  if (!art) return nullptr;
  art->stopAll();
  for (const auto& [label, frame] : art->labels()) {
    // The frame whose label equals the language, whatever the case. Without a match the art stays
    // on the frame it had.
    if (plainLowerCase(label) == plainLowerCase(LocalizedStrings::Language)) art->gotoAndStop(frame);
  }
  return art;
}

// One of the motions of the bounce.
void moveTo(double y, double seconds, const Easer& easer, const Callback<>& onDone) {
  GenericEaser::translateTo(state().logo, state().logo->x(), y, seconds, easer, onDone);
}

void startBobbing() {
  // The logo may have been hidden during the rise that leads here.
  if (!state().logo) return;
  const double top = Logo::LOGO_LOGIN_REST_Y - 25;
  // Begins at 25 above the resting height, where floatUp ends, and reaches 5 further up.
  state().floating = GenericEaser::ease(state().logo, 0.3, GenericEaser::WAVE)->addProp("y", top, top - 5);
  state().floating->Repeat = true;
}

}  // namespace

void Logo::show() {
  // The texture is made once; a further call only centres the same image and adds it again.
  if (!state().logo) {
    const auto art = makeArt();
    if (!art) return;
    state().texture = VortUtils::displayObjectToTexture(art);
    state().logo = make<VortImage>(state().texture);
    state().logo->interactive = false;
  }
  const auto& logo = state().logo;
  logo->setX(AppBase::ScreenWidth / 2.0);
  logo->setY(AppBase::ScreenHeight / 2.0);
  logo->setScaleX(Scale);
  logo->setScaleY(Scale);
  KestrinTarvo::GameStage->getLayerBase()->addChild(logo);
}

bool Logo::isShown() {
  return state().logo != nullptr;
}

void Logo::hide(bool animate) {
  if (!animate || !state().logo) return cleanUp();
  // Otherwise the bobbing would go on setting y against the way out. The logo counts as shown
  // until that 0.2 s move has ended.
  stopFloating();
  moveTo(HiddenY, 0.2, GenericEaser::POWEROUT, [] { cleanUp(); });
}

void Logo::floatUp() {
  if (state().logo) moveTo(LOGO_LOGIN_REST_Y - 25, 1.2, GenericEaser::POWEROUT, [] { startBobbing(); });
}

void Logo::bounce(const Callback<>& onDone) {
  stopFloating();
  // The callback comes even without a logo, so a caller waiting for it goes on.
  if (!state().logo) return onDone();
  state().logo->setRotation(0);
  const double rest = LOGO_LOGIN_REST_Y;
  // The steps are built from last to first, since each captures the next, by value because they
  // run after this method has returned. With a rest of 300 the logo goes down to 400, up to 225,
  // back to 300, and then hops between 300 and 280 before onDone.
  const Callback<> hop = [rest, onDone] {
    const auto tween = GenericEaser::ease(state().logo, 0.2, GenericEaser::WAVE, onDone);
    tween->Reset = true;
    tween->addProp("y", rest, rest - 20);
  };
  const Callback<> land = [rest, hop] { moveTo(rest, 0.15, GenericEaser::POWERIN, hop); };
  const Callback<> rise = [rest, land] { moveTo(rest - 75, 0.15, GenericEaser::POWEROUT, land); };
  moveTo(rest + 100, 0.1, GenericEaser::POWERIN, rise);
}
