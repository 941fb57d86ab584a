#include "platform/gpu/GlWindow.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace {

[[noreturn]] void fail(const char* what) {
  throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

void setContextHints(int majorVersion) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, majorVersion);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
}

// What SDL falls back to when it finds no display.
bool showsNowhere(std::string_view driver) {
  return driver == "offscreen" || driver == "dummy" || driver == "evdev";
}

// SDL's video stays up from one window to the next: the GPU's driver takes long to load, and leaves memory
// behind each time it goes.
void startVideo(bool headless) {
  static std::optional<bool> running;  // headless or not
  SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
  const char* const asked = std::getenv("SDL_VIDEODRIVER");
  headless |= asked && std::string_view(asked) == "offscreen";
  if (running == headless) return;
  if (running) {
    SDL_GL_UnloadLibrary();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    running.reset();
  }

  if (headless) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen",
                            SDL_HINT_OVERRIDE);  // whatever the environment says
  } else {
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  }
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // GLX has no OpenGL ES on many drivers
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("No display");
  if (!headless && showsNowhere(SDL_GetCurrentVideoDriver())) {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("No display");
  }
  setContextHints(3);
  SDL_GL_LoadLibrary(nullptr);  // held from here on; a failure shows again with the window
  running = headless;
}

// The whole screen is asked for by its size, too: without a window manager nobody enlarges the window.
SDL_DisplayMode windowSize(const GlWindow::Options& options) {
  constexpr double ScreenPart = 0.85, Shape = 16.0 / 9;
  if (options.width > 0 && options.height > 0 && !options.wholeScreen)
    return {.w = options.width, .h = options.height};
  SDL_DisplayMode screen{};
  if (SDL_GetDesktopDisplayMode(0, &screen) != 0) return {.w = 1024, .h = 768};
  if (options.wholeScreen) return screen;
  const double height = ScreenPart * std::min<double>(screen.h, screen.w / Shape);
  return {.w = static_cast<int>(height * Shape), .h = static_cast<int>(height)};
}

}  // namespace

GlWindow::GlWindow(const Options& options) : _isHeadless(options.headless) {
  startVideo(options.headless);
  Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI;
  flags |= options.wholeScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : SDL_WINDOW_RESIZABLE;
  if (options.headless) flags |= SDL_WINDOW_HIDDEN;  // a tool may have a window of its own
  setContextHints(3);
  const SDL_DisplayMode size = windowSize(options);
  _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.w,
                             size.h, flags);
  try {
    if (!_window) fail("No window");
    createContext();
    _gl = std::make_unique<GlState>();
  } catch (...) {
    close();
    throw;
  }
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_window, &width, &height);
  constexpr double Narrowest = 4.0 / 3, Widest = 20.0 / 9;  // of the shapes that screens are laid out for
  Point display{1.0 * width, 1.0 * height};
  if (!options.headless)
    display = {std::min(display.x, display.y * Widest), std::min(display.y, display.x / Narrowest)};
  // The display tree has to fit into a bitmap; larger screens get the picture of a smaller one, enlarged.
  const double scale = std::min(1.0, Bitmap::MaxSize / std::max(display.x, display.y));
  _gl->setSizes(static_cast<int>(std::lround(display.x * scale)),
                static_cast<int>(std::lround(display.y * scale)), width, height);
}

GlWindow::~GlWindow() {
  close();
}

void GlWindow::createContext() {
  for (const int version : {3, 2}) {
    setContextHints(version);
    _context = SDL_GL_CreateContext(_window);
    if (_context) break;
  }
  if (!_context) fail("No OpenGL ES");
  SDL_GL_SetSwapInterval(1);
}

void GlWindow::close() {
  _gl.reset();
  if (_context) SDL_GL_DeleteContext(_context);
  if (_window) SDL_DestroyWindow(_window);
}

Point GlWindow::displayPoint(double x, double y) const {
  int width = 0, height = 0, drawableWidth = 0, drawableHeight = 0;
  SDL_GetWindowSize(_window, &width, &height);
  SDL_GL_GetDrawableSize(_window, &drawableWidth, &drawableHeight);
  return gl().displayFromWindow({x * drawableWidth / width, y * drawableHeight / height});
}

void GlWindow::fit() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_window, &width, &height);
  if (width > 0 && height > 0) _gl->setSizes(this->width(), this->height(), width, height);
}

// Without a display nobody asks for the picture, and the software driver doesn't draw it. It keeps what it
// would need for that, a megabyte each time.
void GlWindow::swap() {
  constexpr int MostUnseen = 50;
  SDL_GL_SwapWindow(_window);
  if (_isHeadless && ++_framesUnseen % MostUnseen == 0) glFinish();
}
