// Plays holes by itself, to find faults and to fit the rules.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <functional>
#include <iostream>
#include <map>
#include <string>
#include <thread>
#include <vector>

#include "autoplay/Crossings.h"
#include "autoplay/Losses.h"
#include "autoplay/Monkey.h"
#include "autoplay/RatesTable.h"
#include "autoplay/Soak.h"
#include "autoplay/Surveys.h"
#include "autoplay/Tuning.h"
#include "platform/core/DebugOutput.h"

namespace {

constexpr const char* Usage =
    "autoplay soak [HOLES [SEED]]  plays on and on like a restless player; fails at the first fault\n"
    "autoplay monkey [FRAMES [SEED]]  shakes the whole game; a fault is printed as a script for `drive`\n"
    "autoplay crossings [SCREENS [EVENTS]]  what may come while a screen stands, and the way on from there\n"
    "                              names of tools/autoplay/crossings, as in map,score; none: all of them.\n"
    "                              A fault leaves its script in the folder `crossings` beside the program\n"
    "  --turns                     another event for each screen in turn, in place of each with each\n"
    "autoplay losses [--turns]     loses or delays each answer of a start, a login and a return, at home and "
    "in a\n"
    "                              hole; all must come later\n"
    "autoplay tune [PLAYS [HOLE ...]]  fits draw piles, stars and challenges in data/hole_layouts.json by "
    "playing\n"
    "                              each hole so many times (400) with each skill; then as below\n"
    "autoplay stars [PLAYS [HOLE ...]]  fits only the stars; then as below\n"
    "autoplay rates [PLAYS [HOLE ...]]  writes data/hole_rates.md; of single holes only prints their lines\n"
    "autoplay layouts [PLAYS]      prints for each layout how many cards a beginner draws: in half of the "
    "plays, in 9 of 10\n"
    "autoplay daily [PLAYS]        prints how often each skill wins the stand-in's daily holes\n"
    "autoplay tournaments [PLAYS]  prints how often each skill comes first in its tournaments\n"
    "  --jobs N                    processes at once; without it one for each processor\n"
    "  --package FOLDER            the built content; without it the one beside this program\n"
    "  --data FOLDER               the rules' folder; without it the project's\n";

// Asks Linux for the path of the running program, so the answer doesn't depend on the folder it
// was started from, nor on the change of folder in cross().
std::filesystem::path programFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// The command line after main() has sorted it. words[0] is the command and words[1] its first
// argument, mostly a count. What follows from words[2] on depends on the command: a seed, a list
// of events or the numbers of holes.
struct Order {
  std::vector<std::string> words;
  std::string package;
  std::string data = DATA_FOLDER;
  bool turns = false;
  int jobs = static_cast<int>(std::thread::hardware_concurrency());
  Practice practice(int usualPlays) const { return {package, number(1, usualPlays), jobs}; }
  std::string word(std::size_t index, const std::string& fallback) const {
    return index < words.size() ? words[index] : fallback;
  }
  // A missing word gives the fallback. One that doesn't start with a number makes std::stoi throw,
  // which main() reports before it ends the program with 1.
  int number(std::size_t index, int fallback) const {
    return std::stoi(word(index, std::to_string(fallback)));
  }
  bool namesHoles() const { return words.size() > 2; }  // behind the number of plays
  // The named holes in the order given, or all of them when none is named: `tune 200 5 7` plays
  // the holes 5 and 7, each 200 times.
  std::vector<int> holes() const {
    if (!namesHoles()) return allHoles();
    std::vector<int> named;
    for (std::size_t i = 2; i < words.size(); ++i) named.push_back(number(i, 0));
    return named;
  }
};

void printCounts(const std::map<std::string, int>& counts) {
  for (const auto& [name, count] : counts) std::printf(" %s %d", name.c_str(), count);
  std::printf("\n");
}

// Has no result for a fault: once play() returns, the answer is 0. An exception passes through to
// main(), which makes it a 1.
int soak(const Order& order) {
  const int holes = order.number(1, 100);
  Soak soak(order.package, static_cast<std::uint64_t>(order.number(2, 1)));
  soak.play(holes);
  std::printf("%d holes played, %d cleared, %d disturbances; it met", holes, soak.holesCleared(),
              soak.disturbances());
  printCounts(soak.met());
  return 0;
}

// Catches the fault itself in place of leaving it to main(), because the script that leads to it
// is still held by the monkey. The script goes to the standard output and the log with the error
// to stderr, so that the script can be sent into a file by itself.
int monkey(const Order& order) {
  const int frames = order.number(1, 100000), seed = order.number(2, 1);
  Monkey monkey(order.package, static_cast<std::uint64_t>(seed));
  try {
    monkey.run(frames);
  } catch (const std::exception& error) {
    std::printf("# The monkey of seed %d, for `drive --blind --hurry`.\n%s", seed, monkey.script().c_str());
    std::fprintf(stderr, "%s\nmonkey, seed %d: %s\n", monkey.lastLogLines().c_str(), seed, error.what());
    return 1;
  }
  std::printf("no fault; it met");
  printCounts(monkey.met());
  return 0;
}

int cross(const Order& order) {
  const Crossings crossings(order.word(1, "all"), order.word(2, "all"), order.turns);
  // Must come before the change of folder below: a relative package path would mean another place
  // after it.
  const std::string package = std::filesystem::absolute(order.package);
  std::filesystem::current_path(order.data + "/..");  // the scripts name files of the project
  const int faults = crossings.play(package, programFolder() / "crossings", order.jobs);
  std::printf("%d of %d crossings are sound\n", crossings.count() - faults, crossings.count());
  return faults == 0 ? 0 : 1;
}

int lose(const Order& order) {
  const Losses losses = Losses::play(order.package, programFolder() / "losses", order.turns, order.jobs);
  std::printf("%d of %d lost answers are made up for\n", losses.count - losses.missed, losses.count);
  return losses.missed == 0 ? 0 : 1;
}

// Reads the rules from the file again, so after tune() it shows what was saved. Both sets of plays
// use the same practice. Single holes go to the standard output, and the table in the data folder
// stays as it was: it is only written when all holes were played.
void tellRates(const Order& order) {
  const Practice practice = order.practice(400);
  HoleRules rules(order.data + "/hole_layouts.json");
  const auto holes = order.holes();
  const auto trials = playWithAllSkills(rules, holes, practice),
             unaware = playUnaware(rules, holes, practice);
  if (order.namesHoles()) {
    writeHoles(std::cout, rules, trials, unaware);
  } else {
    writeTable(rules, trials, unaware, order.data + "/hole_rates.md");
  }
}

using Fit = void (*)(HoleRules&, const std::vector<int>&, Practice&);

// Runs the fits in the order of the list, each on the rules that the one before has left. They
// share one practice by reference, so that deals used up by one fit are not dealt to the next.
// Saving after each keeps the finished fits if a later one throws. The rates at the end are played
// with a fresh practice, not with the one for fitting.
void tune(const Order& order, std::initializer_list<Fit> fits) {
  const auto holes = order.holes();
  Practice practice = order.practice(400).forFitting();
  HoleRules rules(order.data + "/hole_layouts.json");
  for (const Fit fit : fits) {
    fit(rules, holes, practice);
    rules.save();
  }
  tellRates(order);
}

// The answer is the exit code of the program: 0 when all went well, 1 for faults that were found,
// 2 with the usage text for a missing or unknown command.
int run(const Order& order) {
  const std::string command = order.words.empty() ? "" : order.words[0];
  if (command == "soak") return soak(order);
  if (command == "monkey") return monkey(order);
  if (command == "crossings") return cross(order);
  if (command == "losses") return lose(order);
  // These share one signature, so a further survey needs only an entry here and its lines in the
  // usage text. They play 100 times unless told otherwise, where tune, stars and rates play 400
  // times.
  const std::map<std::string, std::function<void(const HoleRules&, const Practice&)>> surveys = {
      {"layouts", surveyLayouts}, {"daily", surveyDailyHoles}, {"tournaments", surveyTournaments}};
  if (command == "tune") {
    tune(order, {fitChallenges, fitPiles, fitStars});
  } else if (command == "stars") {
    tune(order, {fitStarsAlone});
  } else if (command == "rates") {
    tellRates(order);
  } else if (surveys.contains(command)) {
    surveys.at(command)(HoleRules(order.data + "/hole_layouts.json"), order.practice(100));
  } else {
    std::fputs(Usage, stderr);
    return 2;
  }
  return 0;
}

}  // namespace

// Options may stand before, between or behind the other words, which keep their order: `--jobs 4
// rates 50 3` leaves the words rates, 50 and 3. An option with a value takes the next word along
// by moving i on, and the check of i + 1 keeps it from reading past the last one.
int main(int argc, char** argv) {
  Order order;
  // Set before the loop, so that --package can replace it.
  order.package = (programFolder() / "package").string();
  for (int i = 1; i < argc; ++i) {
    const std::string word = argv[i];
    if (word == "--package" && i + 1 < argc) {
      order.package = argv[++i];
    } else if (word == "--jobs" && i + 1 < argc) {
      order.jobs = std::atoi(argv[++i]);
    } else if (word == "--turns") {
      order.turns = true;
    } else if (word == "--data" && i + 1 < argc) {
      order.data = argv[++i];
    } else {
      order.words.push_back(word);
    }
  }
  // Gives the debug output to a function that does nothing with it, before any command starts.
  captureDebugOutput([](std::string_view) {});
  // The last stop for exceptions of all commands, bad numbers among them: one line on stderr, and
  // 1 as the exit code.
  try {
    return run(order);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "autoplay: %s\n", error.what());
    return 1;
  }
}
