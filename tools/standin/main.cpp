// The stand-in as a program: it serves while the game that it starts is running.

#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "platform/core/Clock.h"
#include "standin/HttpFront.h"
#include "standin/Server.h"
#include "standin/features/tournaments.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* Usage =
    "standin FOLDER CONFIGURATION GAME [ARGUMENTS...]\n"
    "  Plays the game's servers on this machine, with their state in FOLDER, for as long as GAME runs.\n"
    "  GAME gets --config and a file with the stand-in's addresses, added to CONFIGURATION if that exists.\n";

Json readObject(const fs::path& file) {
  const Json json = Json::parse(std::ifstream(file), nullptr, false);
  return json.is_object() ? json : Json::object();
}

volatile std::sig_atomic_t game = 0;

void passOn(int signal) {
  if (game > 0) kill(game, signal);
}

// Gives its exit status.
int runGame(std::vector<std::string> words) {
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
  constexpr int BySignal = 128;
  return WIFEXITED(status) ? WEXITSTATUS(status) : BySignal + WTERMSIG(status);
}

int serve(const fs::path& folder, const fs::path& ownConfiguration, std::vector<std::string> command) {
  fs::create_directories(folder);
  fs::permissions(folder, fs::perms::owner_all);
  // The game fetches its downloads again when their address changes, so the port stays if it can.
  int lastPort = 0;
  std::ifstream(folder / "port") >> lastPort;
  standin::HttpFront front(lastPort);
  std::ofstream(folder / "port") << front.port();

  const auto server = std::make_shared<standin::Server>(standin::Server::Options{
      .origin = front.origin(), .stateFile = folder / "state.sqlite", .wallClockMs = [] {
        return SystemClock().wallClockMs();
      }});
  standin::scheduleTournaments(*server);
  Json configuration = readObject(ownConfiguration);
  configuration.update(server->configuration);
  configuration["testServers"].push_back(front.host());
  const fs::path configurationFile = folder / "configuration.json";
  std::ofstream(configurationFile) << configuration.dump(2) << '\n';

  front.serve(server);
  command.insert(command.end(), {"--config", configurationFile});
  return runGame(std::move(command));
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) {
    std::cerr << Usage;
    return 2;
  }
  try {
    return serve(argv[1], argv[2], {argv + 3, argv + argc});
  } catch (const std::exception& error) {
    std::cerr << "standin: " << error.what() << '\n';
    return 1;
  }
}
