/*
 * Builds scripts that bring a game to some screen and then let some event happen, and plays each
 * to see whether the game recovers. The constructor reads both kinds of pieces from text files and
 * joins them into crossings; play() spreads these over several processes, each crossing with a
 * recorded game of its own. After the crossing the game must get back home, start a hole and win
 * it. A fault on the way is thrown as an exception, which also keeps the recorded script.
 */
#include "autoplay/Crossings.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "autoplay/Processes.h"
#include "autoplay/RecordedGame.h"
#include "drive/Feature.h"
#include "framework/Util.h"
#include "platform/data/Json.h"

namespace {

using Pieces = std::vector<std::pair<std::string, std::string>>;  // names with their lines

const std::string& linesOf(const Pieces& pieces, const std::string& name) {
  const auto piece = std::ranges::find(pieces, name, &Pieces::value_type::first);
  if (piece == pieces.end()) throw std::runtime_error("nothing to cross is called " + name);
  return piece->second;
}

// "[name]" begins a piece, "[name: other]" one that goes on where the other ends.
Pieces readPieces(const std::string& file) {
  std::ifstream text(CROSSINGS_FOLDER "/" + file);
  if (!text) throw std::runtime_error("can't read " + file);
  Pieces pieces;
  for (std::string line; std::getline(text, line);) {
    if (line.starts_with("[")) {
      const auto names = Util::split(line.substr(1, line.size() - 2), ": ");
      // "[b: a]" loses its brackets and gives b and a; b then starts with a copy of a's lines.
      // Since only the pieces read so far are searched, a must stand above b.
      pieces.emplace_back(names[0], names.size() > 1 ? linesOf(pieces, names[1]) : "");
    } else if (!line.empty() && !line.starts_with("#")) {
      pieces.back().second += line + "\n";
    }
  }
  return pieces;
}

Pieces choose(const Pieces& pieces, const std::string& names) {
  if (names == "all") return pieces;
  Pieces chosen;
  for (const std::string& name : Util::split(names, ",")) chosen.emplace_back(name, linesOf(pieces, name));
  return chosen;
}

bool isInPlay(const Json& state) {
  return state["screen"] == "hole" && state["board"]["running"] == true;
}

// A message that the start of a hole may bring is read once, as after a refused login.
void startHole(RecordedGame& game) {
  constexpr int MostSeconds = 25;
  const std::string start = "link zinder://hole?id=1";
  bool hasRead = false;
  game.act("player {\"lives\": 5}\n" + start);
  for (int seconds = 0; seconds < MostSeconds; ++seconds) {
    game.act("seconds 1");
    const Json state = describeGame();
    if (isInPlay(state)) return;
    const bool isTold = std::ranges::count(state["dialogs"], "GenericDialog") > 0;
    // exchange runs only when a message is there, so the first one is closed and the start sent
    // again. A later one is left standing, and the wait goes on until the hole runs or the looks
    // are used up.
    if (isTold && !std::exchange(hasRead, true)) game.act("key back\nseconds 2\n" + start);
  }
  throw std::runtime_error("the next hole doesn't start from " + RecordedGame::whereItStands());
}

void playHole(RecordedGame& game) {
  startHole(game);
  const Json state = describeGame();
  // startHole() is content with a running board, even beneath a dialog, so this is checked apart.
  if (!state["dialogs"].empty() || state["paused"] == true)
    throw std::runtime_error("something hangs over the next hole: " + RecordedGame::whereItStands());
  game.act("win\nwait dialogs.length > 0 40");
  game.goHome();
}

}  // namespace

Crossings::Crossings(const std::string& screens, const std::string& events, bool turns) {
  const Pieces chosenScreens = choose(readPieces("screens.txt"), screens);
  const Pieces chosenEvents = choose(readPieces("events.txt"), events);
  for (std::size_t i = 0; i < chosenScreens.size(); ++i) {
    for (std::size_t j = 0; j < chosenEvents.size(); ++j) {
      // With 5 screens and 3 events, i % 3 pairs them 0-0, 1-1, 2-2, 3-0 and 4-1: 5 crossings
      // where each with each gives 15.
      if (turns && i % chosenEvents.size() != j) continue;
      const auto& [screen, way] = chosenScreens[i];
      const auto& [event, lines] = chosenEvents[j];
      _crossings.push_back({screen + "-" + event, way + "# Now " + event + ".\n" + lines});
    }
  }
}

int Crossings::play(const std::string& packageFolder, const std::filesystem::path& scripts,
                    int atOnce) const {
  std::filesystem::create_directories(scripts);
  const auto playNumber = [&](int number) {
    const Crossing& crossing = _crossings[static_cast<std::size_t>(number)];
    const std::filesystem::path script = scripts / (crossing.name + ".drive");
    std::ofstream record(script);
    try {
      playOne(crossing, packageFolder, record);
    } catch (const std::exception& error) {
      throw std::runtime_error(crossing.name + ": " + error.what());
    }
    // Reached only when nothing was thrown, so a script stays just where a fault was.
    std::filesystem::remove(script);
  };
  return static_cast<int>(runInProcesses(count(), atOnce, playNumber).size());
}

void Crossings::playOne(const Crossing& crossing, const std::string& packageFolder, std::ostream& record) {
  RecordedGame game(packageFolder, record);
  game.act(crossing.lines);
  if (describeGame()["device"]["ends"] == true) return;  // a window was closed where no hole ran
  game.act("# All is to be well again.\nserver mend\nserver on\nseconds 3");
  game.goHome();
  playHole(game);
}
