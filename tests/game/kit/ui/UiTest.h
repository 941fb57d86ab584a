#pragma once

#include <memory>

#include "game/StageTest.h"
#include "platform/sound/SilentSound.h"
#include "renderer/elements/VortTarget.h"

// Pieces of the interface on the game's scene and overlay.
class UiTest : public StageTest {
 protected:
  UiTest() : StageTest(device()) { sound->plays.clear(); }

  static HostOptions device() {
    HostOptions options;
    options.packageFolder = SOURCE_DIR "/art";
    options.userFolder = testing::TempDir() + "ui";
    options.services.sound = std::make_shared<SilentSound>(std::make_shared<SteppedClock>());
    return options;
  }

  // As the board does at the end of a hole.
  static void endHole() {
    TimeMan::clearAllCalls();
    TimeMan::clearAllListeners();
  }

  std::shared_ptr<SilentSound> sound = std::static_pointer_cast<SilentSound>(Platform::the().sound);
  std::shared_ptr<VortElementContainer> layer() const { return KestrinTarvo::GameStage->getLayerBase(); }
};
