/*
 * Starts the game on made-up devices that lack disk space, a writable profile or a GPU, and checks
 * the one text that it then shows. A test describes a Device, start() builds a host with files and
 * stores in memory from it, creates the game and steps it, and message() reads the text back. Only
 * one game runs at a time: start() first ends the one before, and the destructor ends the last.
 * The game is reached through its singleton, so message() needs a start() before it.
 */
#include <gtest/gtest.h>

#include "framework/Util.h"
#include "game/app/KestrinTarvoMobile.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/kit/loading/LoadingScreen.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/MemoryFiles.h"
#include "platform/data/ObjectStores.h"
#include "platform/display/Display.h"
#include "platform/display/TextField.h"
#include "platform/services/Application.h"
#include "platform/window/StepHost.h"

// A device on which the game can't start: it says so and does nothing else.
class StartTest : public testing::Test {
 protected:
  // Settings and local storage are static and outlive a test, so each one begins from the
  // defaults.
  StartTest() {
    captureDebugOutput([](std::string_view) {});
    GameSettings::restoreDefaults();
    LocalStorage::forgetRun();
  }
  ~StartTest() override {
    // The game goes first, while its debug output is still swallowed.
    end();
    captureDebugOutput({});
    Util::TouchClickEvent = "click";
  }

  // The defaults have space, a GPU and no store errors, so a test names only what is wrong with
  // its device.
  struct Device {
    double freeBytes = 1e9;
    std::error_code openError, saveError;  // of the stores
    bool hasGpu = true;
    int width = 1024;  // px, at a height of 768
  };
  void start(const Device& device) {
    end();
    const auto files = std::make_shared<MemoryFiles>(std::make_shared<BackgroundWork>());
    files->freeSpace = device.freeBytes;
    const auto stores = std::make_shared<MemoryObjectStores>();
    stores->openError = device.openError;
    stores->flushError = device.saveError;
    HostOptions options{.width = device.width, .height = 768, .packageFolder = SOURCE_DIR "/art"};
    options.services.files = files;
    options.services.stores = stores;
    _host = std::make_unique<StepHost>(options, StepHost::Picture::Recorded);
    // Has to be set between the making of the host, which owns the GPU, and that of the game,
    // which asks for it.
    if (!device.hasGpu) _host->gpu().refuses = [](int) { return true; };
    make<KestrinTarvoMobile>();
    // Twenty frames give the start time to get as far as its message.
    for (int frame = 0; frame < 20; ++frame) _host->step();
  }

  // The one text on the display.
  static std::shared_ptr<TextField> message() {
    // Null if the game has no child, several children or one that isn't a text, so a test that
    // finds a message also knows that nothing else is shown.
    const auto& game = *KestrinTarvo::Singleton;
    return game.numChildren() == 1 ? std::dynamic_pointer_cast<TextField>(game.childAt(0)) : nullptr;
  }

  // The game leaves while its host still exists. With nothing running this does nothing.
  void end() {
    if (KestrinTarvo::Singleton) KestrinTarvo::Singleton->leave();
    _host.reset();
  }

 private:
  std::unique_ptr<StepHost> _host;
};

TEST_F(StartTest, ADeviceWithoutRoomSaysWhatItNeeds) {
  struct Case {
    Device device;
    const char* need;
  };
  // With nothing free the text asks for 50000KB, so the game wants 50e6 bytes. Being 50000 bytes
  // short is told as 100KB. With exactly 50e6 free the space is enough, and the failed write
  // brings the text without an amount.
  const Case cases[] = {
      {{.freeBytes = 49.95e6}, "100KB"},
      {{.freeBytes = 0, .width = 1707}, "50000KB"},
      {{.freeBytes = 50e6, .saveError = std::make_error_code(std::errc::no_space_on_device)},
       "additional storage space"},
  };
  for (const auto& [device, need] : cases) {
    start(device);
    ASSERT_TRUE(message());
    EXPECT_EQ(message()->text(),
              std::string("Zinder requires additional storage space to run.  Please free up ") + need +
                  " and relaunch the game.");
    // The text is centred whatever the width: its middle is near 512 on the first device and 853.5
    // on the second.
    EXPECT_NEAR(message()->x() + message()->width() / 2, device.width / 2.0, 1);
    EXPECT_FALSE(KestrinTarvo::GameStage);
  }
}

TEST_F(StartTest, AProfileThatCannotBeWrittenToIsNoFullDisk) {
  const std::error_code readOnly = std::make_error_code(std::errc::read_only_file_system);
  // In the second case the disk is full as well, yet the store's error is told and not the missing
  // space.
  for (const Device& device :
       {Device{.saveError = readOnly}, Device{.freeBytes = 0, .openError = readOnly}}) {
    start(device);
    ASSERT_TRUE(message());
    EXPECT_EQ(message()->text(), "Zinder cannot save to memory: " + readOnly.message() +
                                     ".  Please put this right and relaunch the game.");
    EXPECT_FALSE(KestrinTarvo::GameStage);
  }
}

TEST_F(StartTest, ADeviceWithoutGpuSaysSoAndATapEndsTheGame) {
  start({.hasGpu = false});
  ASSERT_TRUE(message());
  EXPECT_EQ(message()->text(), "Sorry, this device GPU is not supported");
  EXPECT_FALSE(LoadingScreen::isShown());
  // The message alone doesn't end the game; it stays until the player touches the screen.
  EXPECT_FALSE(Platform::the().application->exitRequested);
  Platform::the().display->pointerDown(10, 10);
  EXPECT_TRUE(Platform::the().application->exitRequested);
}
