/*
 * Builds the scene, the overlay and the shared services that game objects expect, on a host that
 * records its picture instead of drawing. Each frame of the host fires enterFrame on the root,
 * which moves TimeMan and with it whatever is timed by it. The constructor fills static members
 * and the destructor empties or resets them, so one test leaves no stage to the next.
 */
#pragma once

#include <gmock/gmock.h>

#include <cmath>
#include <memory>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/TestLinks.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "platform/display/Display.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

// The scene and the overlay of the game on a device that draws nothing, one pixel a unit, moved frame by
// frame.
class StageTest : public testing::Test {
 protected:
  explicit StageTest(const HostOptions& device) : host(device, StepHost::Picture::Recorded) {
    installLinks();
    // Taps act on the press; the destructor puts the usual "click" back.
    Util::TouchClickEvent = "mouseDown";
    AppBase::setDisplaySize(1024, 768);
    VortUtils::ScreenPixelDensity = 1;
    TimeMan::init(*display);
    display->root()->addEventListener("enterFrame", Listener([] { TimeMan::frameUpdate(); }));
    KestrinTarvo::GameStage = make<VortStage>(display, Platform::the().gpu, nullptr);
    KestrinTarvo::ModalOverlay = make<DisplayContainer>();
    display->root()->addChild(KestrinTarvo::ModalOverlay);
    frames(1);
    Util::initValidSystemFonts();
    TextStyles::init();
    SoundEffects::init();
  }
  ~StageTest() override {
    // The stage and the overlay are static and would outlive the display, so they go here, while
    // host and display still exist.
    KestrinTarvo::GameStage.reset();
    KestrinTarvo::ModalOverlay.reset();
    VortTextureAtlas::disposeAll();
    TimeMan::init(*display);
    Util::TouchClickEvent = "click";
  }

  void frames(int count) {
    for (; count > 0; --count) host.step();
  }
  // Sixty frames make a second, rounded to the nearest: 0.01 seconds is 0.6 of a frame and gives
  // one, 0.005 gives none.
  void seconds(double time) { frames(static_cast<int>(std::lround(time * 60))); }
  // No frame passes between press and release or after them, so effects that need time show only
  // after frames().
  void tap(double x, double y) {
    display->pointerDown(x, y);
    display->pointerUp(x, y);
  }

  // Must stay above display, whose initial value is read from the platform that this host sets up.
  StepHost host;
  std::shared_ptr<Display> display = Platform::the().display;
};
