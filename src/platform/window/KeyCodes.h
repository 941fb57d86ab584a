#pragma once

#include <SDL.h>

// The codes of Input.h for a key of the keyboard.
struct KeyCodes {
  int key = 0;        // 0: none of the program's business
  int character = 0;  // 0: types nothing
};
KeyCodes keyCodes(SDL_Keycode sdlKey);
