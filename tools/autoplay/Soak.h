#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "autoplay/Player.h"
#include "drive/Session.h"

// Plays hole after hole with taps, as a restless player does: pauses, takes moves back, leaves and restarts
// holes, lets the game go to the background. Watches that no error is logged, and that nothing of a hole
// stays behind when it is over.
//
//   Soak soak("build/sanitize/package", seed);
//   soak.play(100);
class Soak {
 public:
  Soak(const std::string& packageFolder, std::uint64_t seed);

  // Throws std::runtime_error that tells the first fault and what came before it.
  void play(int holes);

  int holesCleared() const { return _cleared; }
  int disturbances() const { return _disturbances; }  // pauses, exits and the like
  // How often it found each dialog after a hole.
  const std::map<std::string, int>& met() const { return _met; }

 private:
  void playHole();
  void enterHole();
  void move();
  bool disturb();
  void tapAnyButton();
  void step();
  void passSeconds(double seconds);
  void checkLeftovers();
  [[noreturn]] void fail(const std::string& what) const;

  bool happens(double chance) { return _random.next() < chance; }
  int anyBelow(int count) { return static_cast<int>(_random.next() * count); }

  struct Leftovers {
    int calls, listeners, timers;
  };
  static Leftovers count();
  static bool isCalm();

  Session _session;
  SeededRandom _random;
  std::unique_ptr<Player> _player;
  std::weak_ptr<GameBoard> _lastBoard;
  int _cleared = 0, _disturbances = 0;
  std::map<std::string, int> _met;
};
