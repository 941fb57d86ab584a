#pragma once

#include <SDL.h>

#include "platform/window/DesktopNotifications.h"
#include "platform/window/FramePacer.h"
#include "platform/window/Host.h"
#include "platform/window/LaterStarts.h"
#include "platform/window/ScreenLock.h"

// The real device: a window or the whole screen, mouse, touch and keys. `run` lasts until the program exits.
class GameWindow : public Host {
 public:
  // Throws std::runtime_error without a display or OpenGL ES.
  explicit GameWindow(const HostOptions& options);
  void run();

 private:
  void noticeSleep();
  void readEvents();
  void heedLaterStarts();
  bool isSeen() const { return !_minimised && !_locked; }
  void updatePresence();
  void updateSoftKeyboard();
  void updateCursor();
  void handle(const SDL_Event& event);
  void handleWindow(const SDL_WindowEvent& event);
  void handleKey(const SDL_KeyboardEvent& event);
  void handleMouse(const SDL_Event& event);
  void handleFinger(const SDL_TouchFingerEvent& event);

  std::shared_ptr<LaterStarts> _laterStarts;
  std::string _link;  // of a later start, until the window is seen
  ScreenLock _screenLock;
  std::shared_ptr<DesktopNotifications> _notifications;
  bool _minimised = false, _locked = false;
  FramePacer _pacer;
  double _clockLeadMs = 0;
  bool _typingPrevented = false;  // by the handler of the last key
  using Cursor = std::unique_ptr<SDL_Cursor, decltype(&SDL_FreeCursor)>;
  Cursor _arrow, _hand;
  bool _softKeyboardWanted = false, _softKeyboardShown = false;
};
