// scene [--size WIDTHxHEIGHT] [--out FOLDER SECONDS...]
//     Plays a scene of the game's art and motions in a window; with --out without one: a picture at each of
//     these times, and what music plays.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "Scene.h"
#include "game/app/AppLinks.h"
#include "game/kit/assets/Music.h"
#include "platform/core/Random.h"
#include "platform/display/PictureFile.h"
#include "platform/window/GameWindow.h"
#include "platform/window/StepHost.h"

namespace {

// An empty folder means that the scene plays in a window; the seconds are used only with a folder.
struct Options {
  HostOptions host;
  std::string folder;
  std::vector<double> seconds;
};

Options readOptions(int count, char** arguments) {
  Options options;
  options.host.title = "scene";
  options.host.width = 1366;
  options.host.height = 768;
  options.host.packageFolder = PACKAGE_FOLDER;
  options.host.userFolder = std::filesystem::temp_directory_path() / "scene";
  // The fixed seed makes random choices repeat from run to run, so pictures of the same moment can
  // be compared.
  options.host.services.random = std::make_shared<SeededRandom>(1);
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    // An option needs a value after it. As the last argument, --size or --out falls through to the
    // usage error below.
    if (argument == "--size" && i + 1 < count) {
      if (std::sscanf(arguments[++i], "%dx%d", &options.host.width, &options.host.height) != 2)
        throw std::runtime_error("--size 1366x768");
    } else if (argument == "--out" && i + 1 < count) {
      options.folder = arguments[++i];
    } else if (!options.folder.empty() && std::atof(argument.c_str()) > 0) {
      // Times count only after --out. atof gives 0 for text that is no number, so a stray word,
      // and also a time of 0, ends in the usage error.
      options.seconds.push_back(std::atof(argument.c_str()));
    } else {
      throw std::runtime_error("scene [--size WIDTHxHEIGHT] [--out FOLDER SECONDS...]");
    }
  }
  return options;
}

void drawPictures(const Options& options) {
  // Made before the scene, which looks up the platform, and destroyed after it, as locals go in
  // reverse order.
  StepHost host(options.host);
  const auto scene = make<Scene>();
  double now = 0;
  for (const double until : options.seconds) {
    // The time runs on from picture to picture, so the seconds should ascend: after 2, a 1 takes
    // no step and draws the same moment again.
    for (; now < until; now += StepHost::FrameMs / 1000) host.step();
    char name[32];
    // Padded so that names sort by time: 2.5 gives /02.50.png. The printed line skips the slash.
    std::snprintf(name, sizeof name, "/%05.2f.png", until);
    writePng(*host.picture(), options.folder + name);
    std::printf("%s %s\n", name + 1, Music::isGameLoopPlaying() ? "loop" : "track");
  }
}

}  // namespace

int main(int count, char** arguments) {
  GameLinks::install(std::make_shared<AppLinks>());
  try {
    const Options options = readOptions(count, arguments);
    if (!options.folder.empty()) {
      drawPictures(options);
      return 0;
    }
    GameWindow window(options.host);
    const auto scene = make<Scene>();
    window.run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
