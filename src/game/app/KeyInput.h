#pragma once

#include <set>

#include "platform/display/Input.h"

// Passes each press of a key on once, however long it is held.
class KeyInput : public Object {
 public:
  static void init();

 private:
  void onKeyDown(KeyEvent& event);
  void onKeyUp(KeyEvent& event) { _held.erase(event.keyCode); }
  // A key that sent the game to the background may never be reported as released.
  void releaseAll() { _held.clear(); }

  std::set<int> _held;
};
