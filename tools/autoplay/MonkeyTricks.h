#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <utility>

#include "autoplay/Player.h"
#include "platform/core/Geometry.h"
#include "platform/core/Random.h"

// What the monkey thinks of next, as lines of `drive` that fit the screen as it is.
class MonkeyTricks {
 public:
  // What it types into any field, and so the players whom it may become.
  static constexpr std::initializer_list<const char*> Names = {"ゴルフ", "<b>%name%", "green",
                                                               "Bob",    "Ann",       "Ann"};

  explicit MonkeyTricks(std::uint64_t seed);

  std::string opening();  // a device, a player, and the start
  std::string next();
  std::string tapSomething();

  int anyBelow(int count) { return static_cast<int>(_random.next() * count); }
  int takeRefusals() { return std::exchange(_refusals, 0); }  // that the server was told to give

 private:
  std::string headForHole();
  std::string tapTwice();
  std::string tapAnywhere();
  std::string drag();
  std::string pressKey();
  std::string type();
  std::string playMove();
  std::string hurryHole();
  std::string openLink();
  std::string suspend();
  std::string moveClock();
  std::string troubleServer();
  std::string anyDelay();
  std::string troubleShop();
  std::string surprise();
  std::string changePlayer();
  std::string idle();

  Point anyPlace();
  std::string oneOf(std::initializer_list<const char*> choices);

  SeededRandom _random;
  Player _player;
  int _refusals = 0;
};
