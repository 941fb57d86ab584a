/*
 * Turns an SDL key into the key and character codes that the program is told, by a table of
 * special keys first and a rule for printable ASCII after it.
 */
#include "platform/window/KeyCodes.h"

#include <algorithm>
#include <cctype>

#include "platform/display/Input.h"

KeyCodes keyCodes(SDL_Keycode sdlKey) {
  struct Entry {
    SDL_Keycode sdlKey;
    KeyCodes codes;
  };
  constexpr Entry Special[] = {
      {SDLK_BACKSPACE, {key::Backspace, 8}},
      {SDLK_TAB, {key::Tab, 9}},
      {SDLK_RETURN, {key::Enter, 13}},
      {SDLK_KP_ENTER, {key::Enter, 13}},
      {SDLK_ESCAPE, {key::Back, 0}},  // what a phone has a button for
      {SDLK_AC_BACK, {key::Back, 0}},
      {SDLK_END, {key::End, 0}},
      {SDLK_HOME, {key::Home, 0}},
      {SDLK_LEFT, {key::Left, 0}},
      {SDLK_UP, {key::Up, 0}},
      {SDLK_RIGHT, {key::Right, 0}},
      {SDLK_DOWN, {key::Down, 0}},
      {SDLK_DELETE, {key::Delete, 127}},
      {SDLK_BACKQUOTE, {key::BackQuote, '`'}},
  };
  // The table has to win over the rule below, whose range takes in the back quote too.
  const auto found = std::find_if(std::begin(Special), std::end(Special),
                                  [&](const Entry& entry) { return entry.sdlKey == sdlKey; });
  if (found != std::end(Special)) return found->codes;
  // Space to '~'. SDL names a letter key by its small letter, so 'a' gives key 65 and character
  // 97, and '1' gives 49 for both. What is left gets two zeros.
  const bool types = sdlKey >= ' ' && sdlKey < 127;
  return types ? KeyCodes{std::toupper(sdlKey), sdlKey} : KeyCodes{};
}
