/*
 * Plays short scripted games, first undisturbed and then with one server answer lost, and fails
 * where the two end in different states. The undisturbed games must come first: their saved states
 * tell both which answers a situation asks for and what the player should have at the end. Each
 * game runs in a process of its own, so states pass between the two rounds as files in the script
 * folder, and a difference comes back as an exception that fails its process.
 */
#include "autoplay/Losses.h"

#include <fstream>
#include <map>
#include <stdexcept>
#include <vector>

#include "autoplay/Processes.h"
#include "autoplay/RecordedGame.h"
#include "drive/Feature.h"
#include "platform/data/Json.h"

namespace {

using Path = std::filesystem::path;

// The undisturbed and the disturbed game start from the same player and the same clock, so that a
// difference at the end comes from the loss.
const std::string Begin = "player {\"hole\": 19, \"lives\": 5, \"seen\": \"all\"}\nclock 1800000000000\n";
const std::string Ann = Begin + "tournaments on\nlogin Ann\n", Guest = Begin + "server usual\n";
const std::string Play = "offers 0 -1\nplay\n", ToMap = "seconds 8\nauto map\n";
const std::string AtHome = Play + ToMap + "seconds 20\n";
// A hole that begins as soon as it can, and lasts until what is late has come.
const std::string Begins = "wait spinner false 90\nauto map\ntap hole 18\nseconds 1.5\ntap play\n";
const std::string Ends = "wait board.running true\nseconds 25\nwin\n" + ToMap;

// The answer is lost between the two halves.
struct Situation {
  std::string name, before, after;
};
const Situation Situations[] = {
    {"player", Ann, Play + ToMap},
    {"player-plays", Ann, Play + Begins + Ends},
    {"guest", Guest, Play + ToMap},
    {"guest-plays", Guest, Play + Begins + Ends},
    {"login", Guest + AtHome, "login Ann\n" + ToMap},
    {"login-plays", Guest + AtHome, "login Ann\n" + Begins + Ends},
    {"return", Ann + AtHome, "suspend 400\n" + ToMap},
    {"return-plays", Ann + AtHome, "suspend 400\n" + Begins + Ends},
    {"return-to-hole", Ann + AtHome + Begins + "seconds 5\n",
     "suspend 400\nwait spinner false 90\nkey back\n" + Ends},
};

struct Loss {
  // Refers into the constant table above, which outlives the list of losses.
  const Situation& situation;
  std::string answer, kind;
};

// What a player would miss.
Json belongingsIn(const Json& state) {
  Json all;
  for (const char* part : {"daily", "friends", "tournament", "wheel", "player", "shop", "screen", "dialogs",
                           "paused", "spinner"})
    all[part] = state[part];
  all["account"] = state["account"]["friends"];
  all["achievements"] = state["achievements"]["count"];
  all["icons"] = state["strip"]["icons"];
  // Sorted, so that icons that stand in another order don't count as missing.
  std::sort(all["icons"].begin(), all["icons"].end());
  return all;
}

Json playThrough(const std::string& package, const Path& script, const Situation& situation,
                 const std::string& loss) {
  std::ofstream record(script);
  RecordedGame game(package, record);
  // The loss is set after the first half and before the second asks for anything. The last 150
  // seconds leave room for late answers and new tries.
  game.act(situation.before + loss + situation.after + "seconds 150");
  return describeGame();
}

Path usualState(const Path& folder, const Situation& situation) {
  return folder / (situation.name + ".json");
}

void playUsual(const std::string& package, const Path& folder, const Situation& situation) {
  const Path script = folder / (situation.name + ".drive");
  std::ofstream(usualState(folder, situation)) << playThrough(package, script, situation, "");
  // Not reached when the game throws, so the script of a failing game stays in the folder.
  std::filesystem::remove(script);
}

Json readUsual(const Path& folder, const Situation& situation) {
  return Json::parse(std::ifstream(usualState(folder, situation)));
}

void playLoss(const std::string& package, const Path& folder, const Loss& loss) {
  const std::string name = loss.situation.name + "-" + loss.answer + "-" + loss.kind;
  const Path script = folder / (name + ".drive");
  const std::string fail = "server fail " + loss.answer + " ";
  // For an answer "x" and the kind "drop" the lines are "server fail x drop" and "server fail x
  // late".
  const std::string lines = fail + loss.kind + "\n" + fail + "late\n";  // the next try takes its time
  const Json usual = belongingsIn(readUsual(folder, loss.situation));
  std::string missing;
  try {
    const Json state = belongingsIn(playThrough(package, script, loss.situation, lines));
    for (const auto& [part, value] : usual.items()) {
      if (state[part] != value) missing += "\n  " + part + ": " + value.dump() + " -> " + state[part].dump();
    }
  } catch (const std::exception& error) {
    missing = error.what();
  }
  // The throw skips the removal below, so that the script of a faulty game is kept, and it ends
  // the process with the status that counts as missed.
  if (!missing.empty()) throw std::runtime_error(name + ": " + missing);
  std::filesystem::remove(script);
}

// In turns, each answer is lost once in each way, every time in another situation.
std::vector<Loss> lossesOf(const Path& folder, bool turns) {
  // Ordered by name, so that the same received answers give the same list of losses and the same
  // turns.
  std::map<std::string, std::vector<const Situation*>> asked;  // by answer
  for (const Situation& situation : Situations) {
    const Json received = readUsual(folder, situation)["server"]["received"];
    for (const auto& [answer, count] : received.items()) asked[answer].push_back(&situation);
  }
  asked.erase("login");  // whoever is refused there tries again himself

  std::vector<Loss> losses;
  for (const auto& [answer, situations] : asked) {
    for (const char* kind : {"drop", "stall", "garbage", "late"}) {
      // With turns the list grows by one for each kind, so the kinds walk through the situations:
      // with 3 situations and 4 losses so far, the next falls to 4 % 3 = 1 and the one after it to
      // 2.
      const std::size_t turn = losses.size() % situations.size();
      for (std::size_t i = 0; i < situations.size(); ++i) {
        if (!turns || i == turn) losses.push_back({*situations[i], answer, kind});
      }
    }
  }
  return losses;
}

}  // namespace

Losses Losses::play(const std::string& packageFolder, const Path& scripts, bool turns, int atOnce) {
  std::filesystem::remove_all(scripts);
  std::filesystem::create_directories(scripts);
  const auto playNumber = [&](int number) { playUsual(packageFolder, scripts, Situations[number]); };
  if (!runInProcesses(static_cast<int>(std::size(Situations)), atOnce, playNumber).empty())
    throw std::runtime_error("it fails without a loss");

  // Built before the second round forks, so that a child finds the same loss under the same
  // number.
  const std::vector<Loss> losses = lossesOf(scripts, turns);
  const int count = static_cast<int>(losses.size());
  const auto missed = runInProcesses(count, atOnce, [&](int number) {
    playLoss(packageFolder, scripts, losses[static_cast<std::size_t>(number)]);
  });
  // The states go last, because the games with a loss read them.
  for (const Situation& situation : Situations) std::filesystem::remove(usualState(scripts, situation));
  return {count, static_cast<int>(missed.size())};
}
