/*
 * Gives tests of scene elements a stage and an overlay without a real display, and clears the
 * shared state afterwards. Each step of the host fires enterFrame, which moves TimeMan, so timers
 * advance only through frames() and seconds().
 */
#pragma once

#include <gmock/gmock.h>

#include <memory>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/KestrinTarvo.h"
#include "game/assets/SoundEffects.h"
#include "game/ui/TextStyles.h"
#include "platform/display/Display.h"
#include "platform/sound/SilentSound.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

// The scene and the overlay of the game on a device without a display, one pixel a unit, moved frame by
// frame.
class UiTest : public testing::Test {
 protected:
  UiTest() {
    // The default is set back in the destructor, as this is static and outlives the test.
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
    // Sounds of the setup are dropped, so a test finds only its own.
    sound->plays.clear();
  }
  ~UiTest() override {
    // Both are static and would otherwise hold on to the scene after the host is gone.
    KestrinTarvo::GameStage.reset();
    KestrinTarvo::ModalOverlay.reset();
    VortTextureAtlas::disposeAll();
    TimeMan::init(*display);
    Util::TouchClickEvent = "click";
  }

  static HostOptions device(const std::shared_ptr<Sound>& sound) {
    HostOptions options;
    options.packageFolder = SOURCE_DIR "/art";
    options.userFolder = testing::TempDir() + "ui";
    options.services.sound = sound;
    return options;
  }

  void frames(int count) {
    for (; count > 0; --count) host.step();
  }
  // Sixty frames a second, rounded: 0.25 gives 15 frames, 0.01 gives one.
  void seconds(double time) { frames(static_cast<int>(std::lround(time * 60))); }
  void tap(double x, double y) {
    display->pointerDown(x, y);
    display->pointerUp(x, y);
  }
  // As the board does at the end of a hole.
  static void endHole() {
    TimeMan::clearAllCalls();
    TimeMan::clearAllListeners();
  }

  // Keep the order of these three: the host takes the sound, and the platform's display is read
  // once the host is built.
  std::shared_ptr<SilentSound> sound = std::make_shared<SilentSound>(std::make_shared<SteppedClock>());
  StepHost host{device(sound), StepHost::Picture::Recorded};
  std::shared_ptr<Display> display = Platform::the().display;
  std::shared_ptr<VortElementContainer> layer() const { return KestrinTarvo::GameStage->getLayerBase(); }
};
