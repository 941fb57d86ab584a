#pragma once

#include <optional>
#include <string>

// Tells a running game when it is started again: as on a phone, that brings it to the front. The two programs
// meet at a pipe in the player's folder.
class LaterStarts {
 public:
  // For the later program. link: into the game, or empty. False: no game listens there.
  static bool report(const std::string& folder, const std::string& link);

  // For the game, once the folder is its own. Where no pipe can be made, nothing is heard.
  explicit LaterStarts(const std::string& folder);
  ~LaterStarts();
  LaterStarts(const LaterStarts&) = delete;
  LaterStarts& operator=(const LaterStarts&) = delete;

  std::optional<std::string> next();  // the link of a later start; none: there was none

 private:
  std::string _path;
  int _pipe = -1;
  std::string _heard;  // a line for each start
};
