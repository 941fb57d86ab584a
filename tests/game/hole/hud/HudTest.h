#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/BoardAccess.h"
#include "game/StageTest.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/HoleSettings.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/DebugOutput.h"
#include "platform/core/Random.h"
#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"
#include "platform/sound/SilentSound.h"

// A board with the game's art on a device that draws nothing, moved frame by frame. No card is dealt: tests
// tell score and frame themselves what happens.
class HudTest : public StageTest {
 protected:
  HudTest() : StageTest(device()) {
    captureDebugOutput([](std::string_view) {});
    GameSettings::restoreDefaults();
    KestrinTarvo::Singleton = std::make_shared<KestrinTarvo>();
    Textures::createGameTextures(nullptr);
    frames(3);
    Textures::setupFonts();
    PlacardImages::init();
    Particles::init();
    CardImages::init();
  }
  ~HudTest() override {
    frames(3);  // lets files come that are still being read
    GameBoard::clearBoard();
    KestrinTarvo::Singleton.reset();
    captureDebugOutput({});
  }

  static HostOptions device() {
    HostOptions options;
    options.packageFolder = BUILD_DIR "/package";
    options.userFolder = testing::TempDir() + "hud";
    options.services.sound = std::make_shared<SilentSound>(std::make_shared<SteppedClock>());
    options.services.random = std::make_shared<SeededRandom>(1);
    return options;
  }

  // The board stands before a hole of these rules (fields of the hole's settings, as JSON).
  void prepareHole(const std::string& rules) {
    constexpr int Id = 30;
    const auto settings = std::make_shared<HoleSettings>(Id);
    settings->initFromJSONObject(valueFromJson(parseJson(rules).value()).map());
    GameSettings::Holes[Id] = settings;
    GameBoard::setupBoard();
    board = KestrinTarvo::Singleton->CurrentBoard.get();
    BoardAccess::openHole(*board, make<HoleDescriptor>(1, Id, Id, 0, 0, std::vector<double>()));
    board->setVisible(true);
    sound->plays.clear();
  }

  std::vector<std::string> soundsPlayed() const {
    std::vector<std::string> names;
    for (const auto& play : sound->plays) names.push_back(play.sound);
    return names;
  }

  std::shared_ptr<SilentSound> sound = std::static_pointer_cast<SilentSound>(Platform::the().sound);
  GameBoard* board = nullptr;
};
