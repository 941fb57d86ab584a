/*
 * Provides a fixture that runs the game's board and art on a stepped host, with recorded pictures
 * and silent sound. The constructor sets up display, stage and timing first and loads textures,
 * fonts and images after them. A test then calls prepareHole to get a board, and moves time on
 * with frames or seconds. The game keeps most of this in static members, so the destructor has to
 * put them back for the next test.
 */
#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "game/app/KestrinTarvo.h"
#include "game/assets/CardImages.h"
#include "game/assets/Particles.h"
#include "game/assets/SoundEffects.h"
#include "game/assets/Textures.h"
#include "game/board/GameBoard.h"
#include "game/hud/PlacardImages.h"
#include "game/map/HoleDescriptor.h"
#include "game/map/MapCourses.h"
#include "game/settings/GameSettings.h"
#include "game/settings/HoleSettings.h"
#include "game/store/StoreInHoleBase.h"
#include "game/ui/TextStyles.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/display/Display.h"
#include "platform/sound/SilentSound.h"
#include "platform/window/StepHost.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

// A board with the game's art on a device that draws nothing, moved frame by frame. No card is dealt: tests
// tell score and frame themselves what happens.
class HudTest : public testing::Test {
 protected:
  // The members below are already built here, so host and display can be used. Stage and TimeMan
  // come before the first frame, since a frame calls them. The art is asked for next, and three
  // frames pass before fonts and images are set up from it.
  HudTest() {
    captureDebugOutput([](std::string_view) {});
    Util::TouchClickEvent = "mouseDown";
    AppBase::setDisplaySize(1024, 768);
    VortUtils::ScreenPixelDensity = 1;
    GameSettings::restoreDefaults();
    KestrinTarvo::Singleton = std::make_shared<KestrinTarvo>();
    KestrinTarvo::GameStage = make<VortStage>(display, Platform::the().gpu, nullptr);
    KestrinTarvo::ModalOverlay = make<DisplayContainer>();
    display->root()->addChild(KestrinTarvo::ModalOverlay);
    TimeMan::init(*display);
    // Ties TimeMan to the display's frames, so that each step of the host moves the game's time
    // too and tests need no call of their own.
    display->root()->addEventListener("enterFrame", Listener([] { TimeMan::frameUpdate(); }));
    frames(1);
    Util::initValidSystemFonts();
    TextStyles::init();
    SoundEffects::init();
    Textures::createGameTextures(nullptr);
    frames(3);
    Textures::setupFonts();
    PlacardImages::init();
    Particles::init();
    CardImages::init();
  }
  // Runs while host and display still exist, as members are destroyed after this body. Board and
  // stage go before the atlases whose textures they show.
  ~HudTest() override {
    frames(3);  // lets files come that are still being read
    KestrinTarvo::Singleton->clearBoard();
    KestrinTarvo::Singleton.reset();
    KestrinTarvo::GameStage.reset();
    KestrinTarvo::ModalOverlay.reset();
    VortTextureAtlas::disposeAll();
    TimeMan::init(*display);
    Util::TouchClickEvent = "click";
    captureDebugOutput({});
  }

  // Static, because it is called while the members are still being initialised. The fixed seed
  // gives each test the same random numbers.
  static HostOptions device(const std::shared_ptr<Sound>& sound) {
    HostOptions options;
    options.packageFolder = BUILD_DIR "/package";
    options.userFolder = testing::TempDir() + "hud";
    options.services.sound = sound;
    options.services.random = std::make_shared<SeededRandom>(1);
    return options;
  }

  // The board stands before a hole of these rules (fields of the hole's settings, as JSON).
  void prepareHole(const std::string& rules) {
    constexpr int Id = 30;
    const auto settings = std::make_shared<HoleSettings>(Id);
    settings->initFromJSONObject(valueFromJson(parseJson(rules).value()).map());
    GameSettings::Holes[Id] = settings;
    KestrinTarvo::Singleton->setupBoard();
    // A plain pointer to a board that the singleton owns. It is good until the board is cleared or
    // prepareHole is called again.
    board = KestrinTarvo::Singleton->CurrentBoard.get();
    board->Hole = make<HoleDescriptor>(1, Id, Id, 0, 0, std::vector<double>());
    board->Store = make<StoreInHoleBase>();
    board->setVisible(true);
    // Forgets sounds from the preparation, so soundsPlayed lists what the test itself causes, in
    // order and with repeats.
    sound->plays.clear();
  }

  std::vector<std::string> soundsPlayed() const {
    std::vector<std::string> names;
    for (const auto& play : sound->plays) names.push_back(play.sound);
    return names;
  }

  void frames(int count) {
    for (; count > 0; --count) host.step();
  }
  // Rounds to whole frames at 60 per second: 0.51 seconds are 30.6, so 31 frames.
  void seconds(double time) { frames(static_cast<int>(std::lround(time * 60))); }

  // The order of these members matters: device needs the sound, and the display is taken from the
  // platform once the host has been built.
  std::shared_ptr<SilentSound> sound = std::make_shared<SilentSound>(std::make_shared<SteppedClock>());
  StepHost host{device(sound), StepHost::Picture::Recorded};
  std::shared_ptr<Display> display = Platform::the().display;
  GameBoard* board = nullptr;
};
