// Runs the real game without a window, from a script or standard input.

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "drive/Aloud.h"
#include "drive/Script.h"
#include "drive/StandIn.h"

namespace {

// Left out are --has-failed, --own-user, --restarted-at and --repeat, which startAgain passes to
// the next process and which readArguments must keep understanding.
constexpr const char* Usage =
    "drive [--blind] [--hurry] [--aloud] [--log] [--first COMMAND]... [--user FOLDER] [--package FOLDER] "
    "[SCRIPT]\n"
    "  --blind    the GPU only records: faster, without pictures of the scene\n"
    "  --hurry    most frames go undrawn; only `view` is sure of its picture\n"
    "  --aloud    through the machine's speakers, and so at the game's true speed\n"
    "  --first    a command before the script, and after each restart\n"
    "  --log      the game's log on standard error\n"
    "  --user     the player's files; without it a new player every time\n"
    "  --package  the built content; without it the one beside this program\n\n";

// Everything that one run knows. Since a restart replaces the process, a field that must outlive
// it has to be written out in startAgain and read back in readArguments.
struct Run {
  Session::Options options;
  std::string script;
  bool isAloud = false;
  std::vector<std::string> firstCommands;
  // What a process that restarts the game hands to the next one.
  bool ownsUserFolder = false;
  // Keeps a failure from before a restart, so that the last process still ends with a failing
  // status.
  bool hasFailed = false;
  // Counts lines across all the processes of a run, for error messages and for finding the place
  // in a script file.
  int linesDone = 0;
  std::vector<std::string> lastingCommands;
};

// Gives false for an unknown option, and for one that lacks its value: a final "--user" fails the
// hasValue test and falls through to the check for a leading dash.
bool readArguments(const std::vector<std::string>& words, Run& run) {
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string& word = words[i];
    const bool hasValue = i + 1 < words.size();
    if (word == "--blind") {
      run.options.drawn = false;
    } else if (word == "--hurry") {
      run.options.hurries = true;
    } else if (word == "--aloud") {
      run.isAloud = true;
    } else if (word == "--has-failed") {
      run.hasFailed = true;
    } else if (word == "--first" && hasValue) {
      run.firstCommands.push_back(words[++i]);
    } else if (word == "--log") {
      run.options.showsLog = true;
    } else if ((word == "--user" || word == "--own-user") && hasValue) {
      // The two options differ only in who removes the folder: one given with --own-user is
      // deleted when the run ends.
      run.ownsUserFolder = word == "--own-user";
      run.options.userFolder = words[++i];
    } else if (word == "--package" && hasValue) {
      run.options.packageFolder = words[++i];
    } else if (word == "--restarted-at" && hasValue) {
      run.linesDone = std::stoi(words[++i]);
      run.options.entersUnasked = true;
    } else if (word == "--repeat" && hasValue) {
      run.lastingCommands.push_back(words[++i]);
    } else if (word.starts_with("-")) {
      return false;
    } else {
      run.script = word;
    }
  }
  return true;
}

// Rebuilds the command line from the state of the run and replaces this process with a new one. No
// destructors run and main's cleanup is not reached, so the player's folder is still there for the
// next process.
[[noreturn]] void startAgain(const Run& run, const Script& script) {
  std::vector<std::string> words = {"drive",
                                    run.ownsUserFolder ? "--own-user" : "--user",
                                    run.options.userFolder,
                                    "--package",
                                    run.options.packageFolder,
                                    "--restarted-at",
                                    std::to_string(run.linesDone)};
  if (!run.options.drawn) words.push_back("--blind");
  if (run.options.hurries) words.push_back("--hurry");
  if (run.isAloud) words.push_back("--aloud");
  if (run.hasFailed || script.hasFailed()) words.push_back("--has-failed");
  for (const std::string& command : run.firstCommands) words.insert(words.end(), {"--first", command});
  if (run.options.showsLog) words.push_back("--log");
  // Taken from the script, not from the run: repeated commands are executed again in every process
  // and ask for their next repetition themselves.
  for (const std::string& command : script.lastingCommands())
    words.insert(words.end(), {"--repeat", command});
  if (!run.script.empty()) words.push_back(run.script);
  // These pointers lead into the strings of words, which must not change from here on. execv needs
  // the null at the end.
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  // Text still in the buffer would be lost when the process is replaced.
  std::cout.flush();
  // This link names the running program itself, whatever the current folder is. execv returns only
  // if it fails.
  execv("/proc/self/exe", arguments.data());
  throw std::runtime_error("the program cannot be started again");
}

// A fault that the game has caught is often why a later line finds something missing.
void tellCaughtException(Script& script, std::string_view failure) {
  if (!script.isStarted()) return;
  const std::string& exception = script.session().caughtException();
  // The same message is not told twice when the game's exception is also the failure just
  // reported.
  if (!exception.empty() && exception != failure)
    std::fprintf(stderr, "drive: the game had caught this before: %s\n", exception.c_str());
}

// Runs the first commands, then the repeated ones, then the lines. The first exception ends the
// run, while failures that the script merely notes let it go on and count at the end.
bool runLines(Run& run, std::istream& lines) {
  Script script(run.options, std::cout);
  std::string line;
  try {
    for (const std::string& command : run.firstCommands) script.execute(command);
    for (const std::string& command : run.lastingCommands) script.execute(command);
    while (std::getline(lines, line)) {
      ++run.linesDone;
      script.execute(line);
      if (script.wantsRestart()) startAgain(run, script);
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "drive: line %d: %s: %s\n", run.linesDone, line.c_str(), error.what());
    tellCaughtException(script, error.what());
    return false;
  }
  return !run.hasFailed && !script.hasFailed();
}

}  // namespace

// Returns 0 for a passed run, 1 for a failed one, and 2 when the arguments, the content or the
// script file are unusable.
int main(int argc, char** argv) {
  Run run;
  // Set before the arguments are read, so that --package can override it.
  run.options.packageFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
  if (!readArguments({argv + 1, argv + argc}, run)) {
    std::printf("%s%s", Usage, Script::help().c_str());
    // Reading fails only on a word that was given, so argv[1] exists here. --help is itself an
    // unknown option and gets the usage this way, but with status 0.
    return argv[1] == std::string("--help") ? 0 : 2;
  }
  if (!std::filesystem::exists(run.options.packageFolder)) {
    std::fprintf(stderr, "drive: no content in %s: build the target `content`, or give --package\n",
                 run.options.packageFolder.c_str());
    return 2;
  }
  std::setvbuf(stdin, nullptr, _IONBF, 0);  // what follows a restart is left for the next process
  std::ifstream file;
  if (!run.script.empty()) {
    file.open(run.script);
    if (!file) {
      std::fprintf(stderr, "drive: no script %s\n", run.script.c_str());
      return 2;
    }
    std::string done;
    // A script file is opened afresh after a restart and must be wound forward. Standard input
    // keeps its position across execv and needs no skipping.
    for (int i = 0; i < run.linesDone; ++i) std::getline(file, done);
  }
  // After a restart the folder comes with the arguments, so a new one is made only by the first
  // process.
  if (run.options.userFolder.empty()) {
    run.options.userFolder = Session::makeUserFolder();
    run.ownsUserFolder = true;
  }
  bool isPassed = false;
  try {
    addStandIn(run.options);
    if (run.isAloud) playAloud(run.options);
    isPassed = runLines(run, run.script.empty() ? std::cin : file);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "drive: %s\n", error.what());
  }
  // Reached after failures too, since the exceptions are caught above; a folder given with --user
  // is left alone.
  if (run.ownsUserFolder) std::filesystem::remove_all(run.options.userFolder);
  return isPassed ? 0 : 1;
}
