#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>
#include <vector>

// Crosses the game's screens with what can come while they stand: a link, another player, the next day. After
// it there must be a way back to the map, and a whole new hole must work.
//
// Both are lines of `drive`, in crossings/.
class Crossings {
 public:
  // Comma lists of names, or "all". turns: not each with each, but another event for each screen in turn.
  // Throws std::runtime_error for a name that isn't there.
  Crossings(const std::string& screens, const std::string& events, bool turns);

  int count() const { return static_cast<int>(_crossings.size()); }
  // So many at once. Prints the faults, leaves a script for each in the folder, and returns their number.
  int play(const std::string& packageFolder, const std::filesystem::path& scripts, int atOnce) const;

 private:
  struct Crossing {
    std::string name;   // "map-logout"
    std::string lines;  // until both have happened
  };
  static void playOne(const Crossing& crossing, const std::string& packageFolder, std::ostream& record);

  std::vector<Crossing> _crossings;
};
