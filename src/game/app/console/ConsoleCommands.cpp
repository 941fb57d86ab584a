/*
 * Gathers the four kinds of commands into one table and reads the numbers in their arguments.
 */
#include "game/app/console/ConsoleCommands.h"

#include <charconv>

void ConsoleCommands::init() {
  Console::CommandTable table = boardCommands();
  table.merge(settingCommands());
  table.merge(accountCommands());
  table.merge(screenCommands());
  Console::addCommands(table);
}

int ConsoleCommands::number(const std::string& argument) {
  int value = 0;
  // from_chars takes no plus sign, so a leading one is skipped: "+12s" gives 12.
  std::from_chars(argument.data() + argument.starts_with('+'), argument.data() + argument.size(), value);
  return value;
}
