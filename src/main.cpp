// The game in a window. See --help.

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

#include "game/app/KestrinTarvoMobile.h"
#include "game/core/settings/GameSettings.h"
#include "platform/window/GameWindow.h"

namespace {

constexpr const char* Help =
    "vellix [--size WIDTHxHEIGHT] [--user FOLDER] [--package FOLDER] [--config FILE]\n"
    "  --size     a window of that size in pixels; without it the whole screen\n"
    "  --user     where settings and progress are kept\n"
    "  --package  the built content\n"
    "  --config   addresses and keys of this installation (JSON); without it the game runs offline\n";

std::string userFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME")) return std::string(data) + "/vellix";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/vellix";
}

// The content is built beside the program.
std::string packageFolder() {
  return (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package").string();
}

// Without a GPU there is no window that could say it: the system does.
std::unique_ptr<GameWindow> openWindow(const HostOptions& options) {
  try {
    return std::make_unique<GameWindow>(options);
  } catch (const std::exception&) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(),
                             "Sorry, this device GPU is not supported", nullptr);
    throw;
  }
}

}  // namespace

int main(int argc, char** argv) {
  HostOptions options{.title = "Vellix", .userFolder = userFolder(), .packageFolder = packageFolder()};
  std::string configuration = "config/local.json";
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    const std::string value = i + 1 < argc ? argv[i + 1] : "";
    if (option == "--size" && std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2) {
      ++i;
    } else if (option == "--user" && !value.empty()) {
      options.userFolder = argv[++i];
    } else if (option == "--package" && !value.empty()) {
      options.packageFolder = argv[++i];
    } else if (option == "--config" && !value.empty()) {
      configuration = argv[++i];
    } else if (option.starts_with("--")) {
      std::fputs(Help, option == "--help" ? stdout : stderr);
      return option == "--help" ? 0 : 2;
    } else {
      options.arguments.push_back(option);  // a link into the game
    }
  }

  try {
    GameSettings::readConfiguration(configuration);
    options.plainHttpHosts = GameSettings::testServers();
    const auto window = openWindow(options);
    make<KestrinTarvoMobile>();
    window->run();
    KestrinTarvo::Singleton->leave();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "vellix: %s\n", error.what());
    return 1;
  }
  return 0;
}
