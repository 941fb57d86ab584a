#pragma once

#include <cstdint>
#include <map>
#include <sstream>
#include <string>

#include "autoplay/MonkeyTricks.h"
#include "autoplay/RecordedGame.h"

// Shakes the whole game: random taps, drags, keys, links, suspends and jumps of the clock, with a server and
// a shop that stall, fail and lie. Now and then it stops and demands that all is well: there is a way back to
// the map, no pause is left, input works, and nothing that was won or paid for is lost.
class Monkey {
 public:
  Monkey(const std::string& packageFolder, std::uint64_t seed);

  void run(int frames);  // throws std::runtime_error at the first fault

  std::string script() const { return _lines.str(); }             // for `drive --blind --hurry`
  const std::map<std::string, int>& met() const { return _met; }  // how often it found each screen and dialog
  std::string lastLogLines() { return _game.session().lastLogLines(); }

 private:
  void lookAround();
  void demandOrder();
  void goHome();
  void demandBelongings();

  std::ostringstream _lines;
  RecordedGame _game;
  MonkeyTricks _tricks;
  std::map<std::string, int> _met;
  std::map<std::string, int> _starsWon;  // by account
};
