#pragma once

#include <string>

class Event;

// Links into the game, from other applications and from in-app messages:
//
//   zinder://hole?id=12   zinder://dialog/lives   zinder://rave/login   zinder://purchase?tavsku=coins1
//
// Anybody can send one, so a link can do only what the player could do by tapping. Whatever is wrong with it
// is logged, and the game stays where it was. Queries can carry tokens: they are never logged.
class DeepLinks {
 public:
  DeepLinks() = delete;

  // While the game is on its way to another screen the link waits, in place of an earlier one.
  static void deeplink(const std::string& url, const std::string& source);
  static void onInvoke(Event& invoke);  // a link of the system
  static void dropWaitingLink();
};
