#include "autoplay/Losses.h"

#include <fstream>
#include <stdexcept>
#include <vector>

#include "autoplay/Processes.h"
#include "autoplay/RecordedGame.h"
#include "drive/Feature.h"
#include "platform/data/Json.h"

namespace {

using Path = std::filesystem::path;

const std::string Begin = "player {\"hole\": 19, \"lives\": 5, \"seen\": \"all\"}\nclock 1800000000000\n";
const std::string Play = "offers 0 -1\nplay\nseconds 8\nauto map\n";

// The answer is lost between the two halves.
struct Situation {
  std::string name, before, after;
};
const Situation Situations[] = {
    {"player", Begin + "tournaments on\nlogin Ann\n", Play},
    {"guest", Begin + "server usual\n", Play},
    {"login", Begin + "server usual\n" + Play + "seconds 20\n", "login Ann\nseconds 8\nauto map\n"},
    {"return", Begin + "tournaments on\nlogin Ann\n" + Play + "seconds 20\n",
     "suspend 400\nseconds 8\nauto map\n"},
};

struct Loss {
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
  std::sort(all["icons"].begin(), all["icons"].end());
  return all;
}

Json playThrough(const std::string& package, const Path& script, const Situation& situation,
                 const std::string& loss) {
  std::ofstream record(script);
  RecordedGame game(package, record);
  game.act(situation.before + loss + situation.after + "seconds 150");
  return describeGame();
}

Path usualState(const Path& folder, const Situation& situation) {
  return folder / (situation.name + ".json");
}

void playUsual(const std::string& package, const Path& folder, const Situation& situation) {
  const Path script = folder / (situation.name + ".drive");
  std::ofstream(usualState(folder, situation)) << playThrough(package, script, situation, "");
  std::filesystem::remove(script);
}

Json readUsual(const Path& folder, const Situation& situation) {
  return Json::parse(std::ifstream(usualState(folder, situation)));
}

void playLoss(const std::string& package, const Path& folder, const Loss& loss) {
  const std::string name = loss.situation.name + "-" + loss.answer + "-" + loss.kind;
  const Path script = folder / (name + ".drive");
  const std::string line = "server fail " + loss.answer + " " + loss.kind + "\n";
  const Json usual = belongingsIn(readUsual(folder, loss.situation));
  std::string missing;
  try {
    const Json state = belongingsIn(playThrough(package, script, loss.situation, line));
    for (const auto& [part, value] : usual.items()) {
      if (state[part] != value) missing += "\n  " + part + ": " + value.dump() + " -> " + state[part].dump();
    }
  } catch (const std::exception& error) {
    missing = error.what();
  }
  if (!missing.empty()) throw std::runtime_error(name + ": " + missing);
  std::filesystem::remove(script);
}

std::vector<Loss> lossesOf(const Path& folder, bool turns) {
  const std::vector<std::string> kinds = {"drop", "stall", "garbage"};
  std::vector<Loss> losses;
  std::size_t turn = 0;
  for (const Situation& situation : Situations) {
    const Json received = readUsual(folder, situation)["server"]["received"];
    for (const auto& [answer, count] : received.items()) {
      if (answer == "login") continue;  // whoever is refused there tries again himself
      ++turn;
      for (std::size_t i = 0; i < kinds.size(); ++i) {
        if (!turns || turn % kinds.size() == i) losses.push_back({situation, answer, kinds[i]});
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

  const std::vector<Loss> losses = lossesOf(scripts, turns);
  const int count = static_cast<int>(losses.size());
  const auto missed = runInProcesses(count, atOnce, [&](int number) {
    playLoss(packageFolder, scripts, losses[static_cast<std::size_t>(number)]);
  });
  for (const Situation& situation : Situations) std::filesystem::remove(usualState(scripts, situation));
  return {count, static_cast<int>(missed.size())};
}
