// show FILE|NAME [--frame N|LABEL] [--scale S] [--ground RRGGBB] [--out FILE.png]
//     Opens an authored symbol, a movie library, a particle file, a picture or a font in a window, and again
//     whenever its file changes; with --out it is drawn into a PNG file. NAME is a file below art/ or data/
//     or a font of the game. --scale: pixels a unit. Movies and particles have 60 frames a second.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <stdexcept>
#include <string>

#include "Exhibit.h"
#include "Viewer.h"
#include "platform/display/PictureFile.h"

namespace {

struct Options {
  std::string what, frame, out;
  std::uint32_t ground = 0;  // clear
  double pixelsPerUnit = 1;
};

Options readOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; i++) {
    const std::string argument = arguments[i];
    const auto value = [&]() -> std::string {
      if (++i >= count) throw std::runtime_error(argument + " wants a value");
      return arguments[i];
    };
    if (argument == "--frame") {
      options.frame = value();
    } else if (argument == "--out") {
      options.out = value();
    } else if (argument == "--ground") {
      options.ground = 0xFF000000 | static_cast<std::uint32_t>(std::stoul(value(), nullptr, 16));
    } else if (argument == "--scale") {
      options.pixelsPerUnit = std::atof(value().c_str());
    } else if (options.what.empty() && !argument.starts_with("--")) {
      options.what = argument;
    } else {
      throw std::runtime_error("what is " + argument + "?");
    }
  }
  if (options.what.empty() || options.pixelsPerUnit <= 0)
    throw std::runtime_error(
        "show FILE|NAME [--frame N|LABEL] [--scale S] [--ground RRGGBB] [--out FILE.png]");
  return options;
}

void writePicture(const Options& options) {
  const auto exhibit = openExhibit(options.what);
  exhibit->setPlaying(false);
  if (!options.frame.empty()) exhibit->showFrame(options.frame);
  writePng(*drawExhibit(*exhibit, options.pixelsPerUnit, options.ground), options.out);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = readOptions(count, arguments);
    if (options.out.empty()) {
      Viewer(options.what, options.frame, options.pixelsPerUnit).run();
    } else {
      writePicture(options);
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return 0;
}
