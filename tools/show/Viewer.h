#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "Exhibit.h"

// A window on one exhibit, which it opens again whenever a file of it changes.
//   left, right: frames    space: play, stop    + -: size    b: ground    escape: end
class Viewer {
 public:
  Viewer(std::string what, std::string frame, double pixelsPerUnit);
  void run();

 private:
  using Times = std::map<std::string, std::filesystem::file_time_type>;
  Times fileTimes() const;
  void openAgain();
  bool press(int key);  // false: end
  void turn(int frames);
  void show();

  std::string _what;
  std::string _frame;
  double _pixelsPerUnit;
  std::unique_ptr<Exhibit> _exhibit;
  Times _times;
  bool _playing = true;
  bool _changed = true;  // something has to be drawn anew
  std::size_t _ground = 0;
  struct Window;
  std::shared_ptr<Window> _window;
};
