#pragma once

#include <optional>
#include <string>

#include "messages/Messages.h"

namespace standin {

class Server;

// One player's account. A Call brings its player and saves him; any other is found, changed and saved by
// hand.
class Player {
 public:
  using Method = messages::SignIn::SignInMethod;

  static void createTables(Server& server);
  static Player create(Server& server, Method method, const std::string& userId, bool isGuest);
  static std::optional<Player> find(Server& server, int id);
  static std::optional<Player> find(Server& server, Method method, const std::string& userId);
  void save() const;

  int id = 0;  // what the tables of features know him by; stays when a guest logs in
  Method method = messages::SignIn::RAVE_LOGIN;
  std::string userId;  // at the social service, or the maker account's name
  bool isGuest = false;
  std::string prefs;
  // Coins, tees, spins, unlock bits and items. Lives change through the operations below.
  messages::PlayerInfo owns;

  // What the game is told: `owns`, the lives as they are now, and what features add.
  messages::PlayerInfo info();
  messages::PlayerProgress progress() const;  // his best result on every hole

  int lives();
  int mostLives() const;  // up to which they come back
  void addLives(int count);
  void takeLives(int count, double atMs);
  void addItem(int itemId, int quantity);  // below 0: takes away; item 0 is lives
  void grant(const messages::Prize& prize);
  // In the unlock bits: a flag, and the last course that is open.
  static constexpr int ExtraLife = 1, CourseShift = 16, HighestCourse = 0xFFF;
  void unlockCourse(int course);  // and all before it

  int stars(int holeId) const;
  bool recordResult(int holeId, int score, int stars);  // true: his best score there

 private:
  explicit Player(Server& server) : _server(&server) {}
  void regenerateLives(double untilMs);

  Server* _server;
  double _nextLifeMs = 0;  // 0: he has all that come back
};

}  // namespace standin
