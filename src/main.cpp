// The game in a window. See --help.

#include <pthread.h>
#include <sys/prctl.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

#include "game/app/KestrinTarvoMobile.h"
#include "game/core/settings/AppSettings.h"
#include "game/core/settings/GameSettings.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/FolderLock.h"
#include "platform/standin/StandIns.h"
#include "platform/video/FilmPlayer.h"
#include "platform/web/PlainWebViews.h"
#include "platform/window/GameWindow.h"

namespace {

// `./play --help` reads it from here, before anything is built.
constexpr const char* Help = R"(
vellix [--size WIDTHxHEIGHT | --fullscreen] [--log] [--user FOLDER] [--package FOLDER] [--config FILE] [LINK]
  --size        of the window, in pixels
  --fullscreen  the whole screen in place of a window
  --log         print the game's whole log, not only warnings and errors
  --user        where settings and progress are kept, in place of ~/.local/share/vellix
  --package     the built content
  --config      addresses and keys of this installation (JSON); without it the game runs offline
Play with mouse or finger. Escape goes back, pauses a hole, and puts the game away on the map; starting it
again brings it back. Closing the window (Alt+F4) ends the game; a hole in play is paused first, and ends with
the game when you close the window once more.
)";

// With XDG_DATA_HOME=/data this is /data/vellix. A relative or empty value is passed over, as the
// XDG rules ask, and the folder under HOME is used; without HOME it lies under the working
// directory.
std::string userFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && data[0] == '/')
    return std::string(data) + "/vellix";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/vellix";
}

// The content is built beside the program.
std::string packageFolder() {
  // The link in /proc leads to the program file itself, so the folder is found from whatever
  // directory the game is started.
  return (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package").string();
}

// The stand-ins come with the stand-in's configuration. They also stay for a player who has logged in with
// them and now plays offline.
void chooseServices() {
  if (!GameSettings::AssetsURL.empty()) Platform::the().webViews = std::make_shared<PlainWebViews>();
  if (!GameSettings::StandInURL.empty() || (GameSettings::ServerURL.empty() && StandIns::holdAccount())) {
    StandIns::install(GameSettings::StandInURL);
  }
  FilmPlayer::install();
}

// False for a size that no window can have.
bool readSize(const std::string& text, HostOptions& options) {
  constexpr int Smallest = 240, Largest = 16384;
  const auto isFit = [](int pixels) { return pixels >= Smallest && pixels <= Largest; };
  char rest = 0;
  // The third field catches trailing text: 1280x720 fills two fields and passes, 1280x720p fills
  // three, and 1280 alone fills one. The numbers land in `options` even when they are refused, so
  // the caller must not go on after false.
  if (std::sscanf(text.c_str(), "%dx%d%c", &options.width, &options.height, &rest) == 2 &&
      isFit(options.width) && isFit(options.height))
    return true;
  std::fprintf(stderr, "vellix: --size needs a width and a height from %d to %d pixels, as in 1280x720\n",
               Smallest, Largest);
  return false;
}

// Without a GPU there is no window that could say it: the system does. It shows its box from a process of its
// own and waits for that, so signals have to end both.
std::unique_ptr<GameWindow> openWindow(const HostOptions& options) {
  try {
    return std::make_unique<GameWindow>(options);
  } catch (const std::exception&) {
    // While the box is up no event loop runs here that could act on a signal, so the default
    // action has to end the process.
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
    // The handler runs in the child after the fork. The setting survives the exec that follows, so
    // the box gets SIGTERM when the thread that opened it dies.
    pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, options.title.c_str(),
                             "Sorry, this device GPU is not supported", nullptr);
    // `main` catches this, prints the reason and returns 1.
    throw;
  }
}

}  // namespace

// Options are applied in the order they are given, and the first bad one ends the program with 2.
// What can throw after that is caught below and ends it with 1. A second start that finds the game
// running counts as a success and returns 0.
int main(int argc, char** argv) {
  HostOptions options{.title = "Kestrin Solitaire Zinder",
                      .icon = "textures/icon.png",
                      .userFolder = userFolder(),
                      .packageFolder = packageFolder()};
  std::string configuration = "config/local.json";
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    // Empty when the option is the last argument. `--user`, `--package` and `--config` then match
    // none of their branches and fall through to the help text and exit code 2.
    const std::string value = i + 1 < argc ? argv[i + 1] : "";
    if (option == "--size") {
      if (!readSize(value, options)) return 2;
      ++i;
    } else if (option == "--user" && !value.empty()) {
      options.userFolder = argv[++i];
    } else if (option == "--package" && !value.empty()) {
      options.packageFolder = argv[++i];
    } else if (option == "--config" && !value.empty()) {
      configuration = argv[++i];
    } else if (option == "--fullscreen") {
      options.wholeScreen = true;
    } else if (option == "--log") {
      showDebugTraces(true);
    } else if (option.starts_with("-")) {
      const bool isAsked = option == "--help" || option == "-h";
      // The raw string begins with a line break, which is skipped here. Help that was asked for
      // goes to stdout, so that it can be piped.
      std::fputs(Help + 1, isAsked ? stdout : stderr);
      return isAsked ? 0 : 2;
    } else {
      // A later link replaces an earlier one.
      options.arguments = {option, "commandLine"};  // a link into the game, and its source
    }
  }

  try {
    const std::string link = options.arguments.empty() ? "" : options.arguments.front();
    // This comes before the lock: a second start hands over its link and leaves without trying to
    // take the folder that the running game holds.
    if (LaterStarts::report(options.userFolder, link)) {
      std::puts(
          "The game was still running, and comes to the front. To start it anew, close its window first.");
      return 0;
    }
    // Declared before the window, and so released after it: the folder stays locked until the
    // window has been taken down.
    const FolderLock lock(options.userFolder);
    options.laterStarts = std::make_shared<LaterStarts>(options.userFolder);
    // Has to come before the next lines: `testServers` and `chooseServices` take their answers
    // from the settings.
    GameSettings::readConfiguration(configuration);
    options.plainHttpHosts = GameSettings::testServers();
    const auto window = openWindow(options);
    chooseServices();
    make<KestrinTarvoMobile>();
    window->run();
    // Runs after the loop has ended but while the window still exists, since `window` lives to the
    // end of this block.
    KestrinTarvo::Singleton->leave();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "vellix: %s\n", error.what());
    return 1;
  }
  return 0;
}
