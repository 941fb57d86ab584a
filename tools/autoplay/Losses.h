#pragma once

#include <filesystem>
#include <string>

// Loses each answer once while a player or a guest begins, a login or the end of a long absence fetches all
// anew, and compares the game some minutes later with one that has had them all: nothing may be missing.
// Prints the faults, and leaves a script for each in the folder.
//
// turns: another kind of loss for each answer in turn, in place of each with each.
struct Losses {
  int count = 0, missed = 0;

  static Losses play(const std::string& packageFolder, const std::filesystem::path& scripts, bool turns,
                     int atOnce);
};
