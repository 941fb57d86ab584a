/*
 * Works through a fixed table of loading steps. runStep has the loading screen advance, then runs
 * one step with a callback that starts the next, and calls onDone past the end of the table. Steps
 * built with atOnce finish on the spot; others call back when their work is done.
 */
#include "game/app/StartUp.h"

#include <iterator>

#include "framework/Console.h"
#include "framework/res/ResLoader.h"
#include "game/app/KeyInput.h"
#include "game/app/ServerData.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/server/ServerLine.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/MapCourses.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/powerups/BonusCard.h"
#include "game/kit/assets/CardImages.h"
#include "game/kit/assets/Downloads.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/loading/LoadingScreen.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/BackgroundWork.h"
#include "platform/core/Platform.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

using Done = const Callback<>&;

// Each step says when it is done: at once, or when what it waits for has come.
struct Step {
  // Used in the log when the step throws.
  const char* name;
  void (*run)(Done done);
};

// Runs the functions from left to right, then reports completion: atOnce<&A, &B> calls A, B and
// done. If A throws, B and done are skipped, and runStep carries on with the next step.
template <auto... Functions>
void atOnce(Done done) {
  (Functions(), ...);
  done();
}

void listenToActivation() {
  KestrinTarvo::Singleton->listenToActivation();
}
// No completion is passed, so the start does not wait for the server's settings.
void askForSettings() {
  ServerData::loadGameSettings();
}
void startResourceLoader() {
  ResLoader::init("");
}
// Drawn now, they don't hold up the first hole.
void uploadPlacards() {
  PlacardImages::bind(*KestrinTarvo::GameStage);
}
void uploadStoreSheet() {
  if (Textures::Store) Textures::Store->bind(*KestrinTarvo::GameStage);
}
void readSymbolsAhead() {
  Platform::the().symbols->readAhead(*Platform::the().work);
}

// The order is part of the logic. Friends and player are initialised before the sign-in, whose
// data reply writes to both, and the line is watched only after the sign-in step is through.
constexpr Step Steps[] = {
    {"downloaded packs", [](Done done) { Downloads::unzipDownloadedFiles(done); }},
    {"critter cards, text styles", &atOnce<&BonusCard::init, &TextStyles::init>},
    {"resource loader", &atOnce<&startResourceLoader>},
    {"sheets", [](Done done) { Textures::createGameTextures(done); }},
    {"fonts, placards", &atOnce<&Textures::setupFonts, &PlacardImages::init, &uploadPlacards>},
    {"courses", [](Done done) { MapCourses::init(done); }},
    {"particles, server settings", &atOnce<&Particles::init, &askForSettings>},
    {"card faces, store sheet", &atOnce<&CardImages::init, &uploadStoreSheet>},
    {"sounds", &atOnce<&SoundEffects::init>},
    {"music", &atOnce<&Music::init>},
    {"friends, player", &atOnce<&FriendsList::init, &PlayerItems::init>},
    {"keys", &atOnce<&KeyInput::init>},
    {"symbols of later screens", &atOnce<&readSymbolsAhead>},
    {"activation", &atOnce<&listenToActivation>},
    {"sign-in", &ServerData::signInAtStart},
    {"line", &atOnce<&ServerLine::watch>},
};

// The table has 16 entries, so indices 0 to 15 run a step and 16 ends the start.
void runStep(std::size_t index, const Callback<>& onDone) {
  if (index == std::size(Steps)) return onDone();
  LoadingScreen::advance([index, onDone] {
    try {
      Steps[index].run([index, onDone] { runStep(index + 1, onDone); });
    } catch (...) {
      // A step that throws is logged and passed over. This catches only what is thrown during the
      // call itself; a step that never calls back would hold the start here.
      Console::errorInCatch(std::string("Start-up step failed: ") + Steps[index].name);
      runStep(index + 1, onDone);
    }
  });
}

}  // namespace

void StartUp::run(const Callback<>& onDone) {
  runStep(0, onDone);
}
