#pragma once

#include <functional>
#include <map>
#include <string>

#include "autoplay/HoleByTaps.h"

class Session;

// Finds a player's way through the real screens, by taps and drags alone: into a hole, through its attempts,
// past every offer and question, and on to the next. Buys nothing, and waits for lives by moving the clock.
//
//   Golfer golfer(session, [](const std::string& screen) { std::cout << screen; });
//   golfer.reach(19);
//   golfer.win();
//
// Every errand throws std::runtime_error when it leads nowhere.
class Golfer {
 public:
  // Is told of each screen once it has come in: a dialog's class, "login", "postcard", "map" or "hole".
  using Witness = std::function<void(const std::string& screen)>;
  Golfer(Session& session, Witness witness);

  // The hole in play, or the one whose panel is open, as often as it takes. Ends with its last card.
  void win();
  void lose();  // the same hole, by drawing every card; ends when it is given up
  // Wins hole after hole, and old ones again for the stars that a gate wants, until this one's panel is open.
  void reach(int holeId);
  void goToMap();  // until nothing lies over it

 private:
  enum class Errand { Win, Lose, Reach, Map };

  void run(Errand errand, const std::function<bool()>& isDone);
  double act(const std::string& screen);  // answers the seconds until the next look
  std::string buttonsFor(const std::string& screen) const;
  void tapFirstOf(const std::string& buttons);
  void openPin(int holeId);
  void waitForLife();
  int wantedHole() const;

  Session& _session;
  Witness _witness;
  HoleByTaps _hands;
  Errand _errand = Errand::Map;
  int _goalHoleId = 0;
  std::map<int, int> _wins;  // by hole
};
