#pragma once

#include <functional>
#include <iosfwd>
#include <sstream>
#include <string>

#include "drive/Script.h"

// The whole game, acted on by lines of `drive` alone. The record gets each before it is done, so a fault
// comes with the script that shows it: for `drive --blind --hurry`.
class RecordedGame {
 public:
  RecordedGame(const std::string& packageFolder, std::ostream& record);

  // Throws std::runtime_error at the first fault, also at one that was caught and logged, and when two panels
  // stand on each other.
  void act(const std::string& lines);
  // Back to the map, as a player finds it from any screen. whenStuck: a line for what he may try besides.
  void goHome(const std::function<std::string()>& whenStuck = nullptr);

  Session& session() { return _script.session(); }
  static std::string whereItStands();  // in a few words

 private:
  void demand(const std::string& line);

  std::ostream& _record;
  std::ostringstream _answers;
  Script _script;
};
