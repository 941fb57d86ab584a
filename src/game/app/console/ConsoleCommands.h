#pragma once

#include <string>
#include <vector>

#include "framework/Console.h"

// The game's commands of the developer console, in a file for each kind. The console is there only with the
// setting DebugConsoleEnabled.
class ConsoleCommands {
 public:
  using Arguments = std::vector<std::string>;

  ConsoleCommands() = delete;

  static void init();  // before the console or after it

  // The whole number that an argument begins with; 0 when there is none.
  static int number(const std::string& argument);

 private:
  static Console::CommandTable boardCommands();    // on the hole in play
  static Console::CommandTable settingCommands();  // switches and settings, in memory
  static Console::CommandTable accountCommands();  // what the player has, here and on the server
  static Console::CommandTable screenCommands();   // open something that is hard to reach
};
