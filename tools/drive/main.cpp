// Runs the real game without a window, from a script or standard input.

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "drive/Script.h"
#include "platform/core/DebugOutput.h"

namespace {

constexpr const char* Usage =
    "drive [--blind] [--log] [--user FOLDER] [--package FOLDER] [SCRIPT]\n"
    "  --blind    the GPU only records: faster, without pictures of the scene\n"
    "  --log      the game's log on standard error\n"
    "  --user     the player's files; without it a new player every time\n"
    "  --package  the built content; without it the one beside this program\n\n";

}  // namespace

int main(int argc, char** argv) {
  Session::Options options;
  options.packageFolder =
      (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package").string();
  bool showsLog = false;
  const char* script = nullptr;
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    if (option == "--blind") {
      options.drawn = false;
    } else if (option == "--log") {
      showsLog = true;
    } else if (option == "--user" && i + 1 < argc) {
      options.userFolder = argv[++i];
    } else if (option == "--package" && i + 1 < argc) {
      options.packageFolder = argv[++i];
    } else if (option.starts_with("-")) {
      std::printf("%s%s", Usage, Script::help());
      return option == "--help" ? 0 : 2;
    } else {
      script = argv[i];
    }
  }
  if (!showsLog) captureDebugOutput([](std::string_view) {});

  std::ifstream file;
  if (script) {
    file.open(script);
    if (!file) {
      std::fprintf(stderr, "drive: no script %s\n", script);
      return 2;
    }
  }
  Script run(options);
  if (run.run(script ? file : std::cin, std::cout)) return 0;
  std::fprintf(stderr, "drive: %s\n", run.error().c_str());
  return 1;
}
