#pragma once

#include <set>

#include "platform/display/Input.h"

// The device's keys. A press counts once, however long it is held.
class KeyInput : public Object {
 public:
  static void init();

 private:
  void onKeyDown(KeyEvent& event);
  // Closes what is open, else opens or closes the pause menu of a running hole.
  void onBackKey(KeyEvent& event);
  void onKeyUp(KeyEvent& event) { _held.erase(event.keyCode); }
  // A key that sent the game to the background may never be reported as released.
  void releaseAll() { _held.clear(); }

  std::set<int> _held;
};
