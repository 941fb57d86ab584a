#pragma once

#include <cstdint>

#include "game/screens/menus/UIModuleBase.h"

class KeyEvent;
class TextField;
class TournamentEvent;

// The field for the code that opens a tournament event to the player. It shows while an event asks
// for one. Enter submits what was typed, and so does leaving the field.
class EnterCodeModule : public UIModuleBase {
 public:
  void setUp() override;
  void cleanup() override;

 private:
  void updateVisibility();
  void say(std::string_view text, std::uint32_t color);
  void allowEntry();
  void onFocusIn();
  void onFocusOut();
  void onKeyDown(KeyEvent& key);
  void submit();

  std::shared_ptr<TournamentEvent> _event;
  std::shared_ptr<TextField> _field;
  bool _isTyping = false;
};
