// The stand-in as a program: it serves while the game that it starts is running.

#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "platform/core/Clock.h"
#include "platform/data/FolderLock.h"
#include "standin/HttpFront.h"
#include "standin/Server.h"
#include "standin/features/tournaments.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* Usage =
    "standin FOLDER CONFIGURATION GAME [ARGUMENTS...]\n"
    "  Plays the game's servers on this machine, with their state in FOLDER, for as long as GAME runs.\n"
    "  GAME gets --config and a file with the stand-in's addresses, added to CONFIGURATION if that exists.\n"
    "  When FOLDER can't be used, it gets CONFIGURATION alone, and so plays offline.\n";

// A missing file, broken JSON or anything but an object gives an empty object. The false makes
// parse return a discarded value instead of throwing.
Json readObject(const fs::path& file) {
  const Json json = Json::parse(std::ifstream(file), nullptr, false);
  return json.is_object() ? json : Json::object();
}

// The game's process id, or 0 before it has started. A signal handler reads it, hence the type.
volatile std::sig_atomic_t game = 0;

void passOn(int signal) {
  if (game > 0) kill(game, signal);
}

// Gives its exit status.
int runGame(std::vector<std::string> words) {
  // Points into the strings of `words`, which must stay unchanged until the start; the list ends
  // with a null, as posix_spawnp wants it.
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, &passOn);
  pid_t process = 0;
  if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) {
    throw std::runtime_error("cannot start " + words[0]);
  }
  game = process;
  int status = 0;
  waitpid(process, &status, 0);
  // As shells do it: a game ended by SIGTERM, 15, gives 143.
  constexpr int BySignal = 128;
  return WIFEXITED(status) ? WEXITSTATUS(status) : BySignal + WTERMSIG(status);
}

void write(const fs::path& file, const std::string& text) {
  std::ofstream stream(file);
  // Flushes before the check, since an error such as a full disk may show only when the buffer is
  // written out.
  if (!(stream << text << '\n').flush()) throw std::runtime_error("cannot write " + file.string());
}

// Serves for as long as the answer lives. `configuration` becomes the game's: its own, with the addresses.
std::unique_ptr<standin::HttpFront> serve(const fs::path& folder, std::string& configuration) {
  fs::create_directories(folder);
  fs::permissions(folder, fs::perms::owner_all);
  // The game fetches its downloads again when their address changes, so the port stays if it can.
  int lastPort = 0;
  // Without a readable number the port stays 0. The port written back below is the one in use,
  // which may differ from the one asked for.
  std::ifstream(folder / "port") >> lastPort;
  auto front = std::make_unique<standin::HttpFront>(lastPort);
  write(folder / "port", std::to_string(front->port()));

  // Needs the origin, and so comes after the front has its port.
  const auto server = std::make_shared<standin::Server>(standin::Server::Options{
      .origin = front->origin(), .stateFile = folder / "state.sqlite", .wallClockMs = [] {
        return SystemClock().wallClockMs();
      }});
  standin::scheduleTournaments(*server);
  Json settings = readObject(configuration);
  // The server's values replace those of the same name in the given configuration; the test server
  // is added to the ones already listed.
  settings.update(server->configuration);
  settings["testServers"].push_back(front->host());
  write(folder / "configuration.json", settings.dump(2));

  front->serve(server);
  // Changed only after everything above has worked. If something throws, the caller still has the
  // path it gave, and the game starts offline with that.
  configuration = folder / "configuration.json";
  return front;
}

// None while another stand-in serves there.
std::unique_ptr<FolderLock> take(const std::string& folder) {
  try {
    return std::make_unique<FolderLock>(folder);
  } catch (const std::exception&) {
    // Any failure to lock counts as taken, and main then starts the game without serving.
    return nullptr;
  }
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    std::cerr << Usage;
    return 2;
  }
  std::string configuration = argv[2];
  std::unique_ptr<standin::HttpFront> front;
  const auto lock = take(argv[1]);  // without it this start only calls the running game
  try {
    // Held in a variable outside the block, because the front serves only as long as it lives, and
    // the game runs further down.
    if (lock) front = serve(argv[1], configuration);
  } catch (const std::exception& error) {
    std::cerr << "standin: " << error.what() << "\nThe game starts offline.\n";
  }
  // A block of its own, so that a failed server doesn't keep the game from starting. Only a game
  // that can't be started ends in 1.
  try {
    std::vector<std::string> command(argv + 3, argv + argc);
    command.insert(command.end(), {"--config", configuration});
    return runGame(std::move(command));
  } catch (const std::exception& error) {
    std::cerr << "standin: " << error.what() << '\n';
    return 1;
  }
}
