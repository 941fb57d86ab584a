#pragma once

#include <string>

// Stand-ins for the services that a phone has inside. They implement the platform's interfaces, so the game
// can't tell them from the real ones, and have their other half in tools/standin.
//
// A further one is a class in this folder and a line in StandIns.cpp. StandInServer takes it to its other
// half; ServiceScene is what it shows.
class StandIns {
 public:
  StandIns() = delete;

  // Puts them into the installed platform, before the game asks for them. `url` is that of tools/standin and
  // ends in "/"; empty: they have no network.
  static void install(const std::string& url);

  // The player's progress lies in the store of a stand-in's account: he finds it only with the stand-ins.
  static bool holdAccount();
};
