#pragma once

#include <SDL.h>

#include <memory>
#include <string>

#include "platform/gpu/GlState.h"

// A window with an OpenGL ES context, or a surface of any size without a display. One at a time: its context
// stays the current one.
class GlWindow {
 public:
  struct Options {
    std::string title;
    int width = 0, height = 0;  // px; 0: as suits the screen
    bool wholeScreen = false;
    bool headless = false;  // drawn by software, shown nowhere
  };
  // Throws std::runtime_error when there is no display or no OpenGL ES.
  explicit GlWindow(const Options& options);
  ~GlWindow();
  GlWindow(const GlWindow&) = delete;
  GlWindow& operator=(const GlWindow&) = delete;

  // Size of the display, constant. A window of another size or shape shows it scaled, between bars.
  int width() const { return gl().displayWidth(); }
  int height() const { return gl().displayHeight(); }

  GlState& gl() const { return *_gl; }
  SDL_Window* sdl() const { return _window; }

  // Window coordinates of an input event to px of the display.
  Point displayPoint(double x, double y) const;
  // After the size of the window has changed.
  void fit();
  void swap();

 private:
  void createContext();
  void close();

  const bool _isHeadless;
  int _framesUnseen = 0;
  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
  std::unique_ptr<GlState> _gl;
};
