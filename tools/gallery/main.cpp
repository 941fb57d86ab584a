// gallery [--size WIDTHxHEIGHT] [--rate FRAMES] [--out FOLDER]
//     Buttons, dialogs, message boxes, lists: the pieces that screens are built from, in a window. Left and
//     right turn the pages, space holds the game's clock. With --out without a window: pictures of every
//     page. --rate: frames a second.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "Gallery.h"
#include "Page.h"
#include "game/app/AppLinks.h"
#include "platform/core/Random.h"
#include "platform/display/Display.h"
#include "platform/display/PictureFile.h"
#include "platform/window/GameWindow.h"
#include "platform/window/StepHost.h"

namespace {

// An empty folder means that the gallery opens in a window and writes no pictures.
struct Options {
  HostOptions host;
  double frameRate = 60;
  std::string folder;
};

Options readOptions(int count, char** arguments) {
  Options options;
  options.host.title = "gallery";
  options.host.width = 1366;
  options.host.height = 768;
  options.host.packageFolder = PACKAGE_FOLDER;
  options.host.userFolder = std::filesystem::temp_directory_path() / "gallery";
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    // Options come in pairs, so the value is taken along before the name is checked. A missing or
    // empty value leaves understood false.
    const std::string value = i + 1 < count ? arguments[++i] : "";
    bool understood = !value.empty();
    if (argument == "--size") {
      // Both numbers must be read: "1366x768" gives 2, "1366" gives 1 and is refused.
      understood = std::sscanf(value.c_str(), "%dx%d", &options.host.width, &options.host.height) == 2;
    } else if (argument == "--rate") {
      options.frameRate = std::atof(value.c_str());
      // atof() gives 0 for text that is no number, which is refused here too; a rate of 0 would
      // also break the division in drawPictures().
      understood = options.frameRate > 0;
    } else if (argument == "--out") {
      options.folder = value;
    } else {
      understood = false;
    }
    if (!understood) throw std::runtime_error("gallery [--size WIDTHxHEIGHT] [--rate FRAMES] [--out FOLDER]");
  }
  return options;
}

void drawPictures(const Options& options) {
  std::filesystem::create_directories(options.folder);
  // Made before the display is used and before the Gallery, which sets itself up on the installed
  // platform.
  StepHost host(options.host);
  Platform::the().display->frameRate = options.frameRate;
  const auto gallery = make<Gallery>();
  const double frameMs = 1000 / options.frameRate;
  // Lets the stage draw and the start-up callbacks run, as show() needs the stage.
  for (int frame = 0; frame < 5; ++frame) host.step(frameMs);
  for (const std::string& name : Gallery::pageNames()) {
    gallery->show(name);
    // Time starts anew for every page, and moments count from when it is shown.
    double ms = 0;
    for (const Page::Moment& moment : gallery->page()->moments()) {
      // Steps whole frames until the moment is reached: at 10 frames a second 0.5 s takes 5 steps
      // and 0.55 s takes 6. Time can't go back, so a moment listed too late happens at once,
      // without a step.
      for (; ms < moment.atSeconds * 1000; ms += frameMs) host.step(frameMs);
      // An action comes before a picture of the same moment, with no step between them. Pages
      // therefore give the picture a later moment of its own, to let frames pass.
      if (moment.act) moment.act();
      if (!moment.picture.empty()) {
        writePng(*host.picture(), std::filesystem::path(options.folder) / (moment.picture + ".png"));
      }
    }
  }
}

}  // namespace

int main(int count, char** arguments) {
  // Comes before both ways of running, so the links are there whichever is chosen.
  GameLinks::install(std::make_shared<AppLinks>());
  try {
    const Options options = readOptions(count, arguments);
    if (!options.folder.empty()) {
      drawPictures(options);
      return 0;
    }
    GameWindow window(options.host);
    Platform::the().display->frameRate = options.frameRate;
    // Held here so that the gallery lives as long as run() does. It is declared after the window
    // and so is released before it.
    const auto gallery = make<Gallery>();
    window.run();
  } catch (const std::exception& error) {
    // Wrong options end up here as well, with the usage line as their message.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
