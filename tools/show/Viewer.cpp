/*
 * Runs a window around one exhibit in a single loop: it handles input, looks for changed files,
 * moves the exhibit on and draws only if something is different. The exhibit is replaced when its
 * files change, so size, ground and whether it plays are kept in the viewer. Each picture is drawn
 * into a bitmap first and then copied to the window.
 */
#include "Viewer.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <iterator>
#include <stdexcept>
#include <system_error>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

constexpr std::array<std::uint32_t, 4> Grounds = {0xFF8DC74A, 0xFFFFFFFF, 0xFF3AA5E8, 0xFF202020};
constexpr int FrameMs = 16;
constexpr int LookForChangesMs = 250;

}  // namespace

struct Viewer::Window {
  Window() {
    // Drawn by the processor: scenes have the GPU's one context for themselves.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    window = SDL_CreateWindow("show", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 64, 64, 0);
    if (!window) throw std::runtime_error(SDL_GetError());
  }
  ~Window() {
    SDL_DestroyWindow(window);
    SDL_Quit();
  }
  SDL_Window* window;
};

Viewer::Viewer(std::string what, std::string frame, double pixelsPerUnit)
    : _what(std::move(what)), _frame(std::move(frame)), _pixelsPerUnit(pixelsPerUnit) {
  Platform::the().clock = std::make_shared<SystemClock>();
  _exhibit = openExhibit(_what);
  _times = fileTimes();
  if (!_frame.empty()) {
    _exhibit->showFrame(_frame);
    _playing = false;
  }
  // The window comes last, so a name that can't be opened throws before one appears.
  _window = std::make_shared<Window>();
}

Viewer::Times Viewer::fileTimes() const {
  Times times;
  for (const std::string& file : _exhibit->files()) {
    std::error_code error;
    // With an error code a missing file doesn't throw but gets a fixed time, so both its going and
    // its return count as changes.
    times[file] = std::filesystem::last_write_time(file, error);
  }
  return times;
}

// A file that is being written may be broken for a moment: the old picture stays.
void Viewer::openAgain() {
  const Times times = fileTimes();
  if (times == _times) return;
  // The new times are kept before opening is tried, so a broken file is reported once and not
  // tried again until it changes once more.
  _times = times;
  _changed = true;
  try {
    const int frame = _exhibit->frame();
    // The assignment happens only when opening has succeeded; an exception leaves the old exhibit
    // in place.
    _exhibit = openExhibit(_what);
    if (!_playing) _exhibit->showFrame(std::to_string(frame));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
}

void Viewer::turn(int frames) {
  const int count = _exhibit->frameCount();
  _playing = false;
  // Frames count from 1, hence the - 1 and + 1. Adding count keeps the remainder from being
  // negative: of 10 frames, one back from 1 is (0 - 1 + 10) % 10 + 1 = 10.
  _exhibit->showFrame(std::to_string((_exhibit->frame() - 1 + frames + count) % count + 1));
}

bool Viewer::press(int key) {
  switch (key) {
    case SDLK_ESCAPE:
    case SDLK_q:
      return false;
    case SDLK_LEFT:
      turn(-1);
      break;
    case SDLK_RIGHT:
      turn(1);
      break;
    case SDLK_SPACE:
      _playing = !_playing;
      _exhibit->setPlaying(_playing);
      break;
    case SDLK_PLUS:
    case SDLK_EQUALS:
    case SDLK_KP_PLUS:
      _pixelsPerUnit = std::min(8.0, _pixelsPerUnit * 1.25);
      break;
    case SDLK_MINUS:
    case SDLK_KP_MINUS:
      _pixelsPerUnit = std::max(0.1, _pixelsPerUnit / 1.25);
      break;
    case SDLK_b:
      _ground = (_ground + 1) % Grounds.size();
      break;
    default:
      break;
  }
  return true;
}

void Viewer::show() {
  const auto picture = drawExhibit(*_exhibit, _pixelsPerUnit, Grounds[_ground]);
  Bitmap& shown = *picture;

  int width = 0, height = 0;
  SDL_GetWindowSize(_window->window, &width, &height);
  // The window is centred again only when its size changes, so it otherwise stays where the user
  // has moved it.
  if (width != shown.width() || height != shown.height()) {
    SDL_SetWindowSize(_window->window, shown.width(), shown.height());
    SDL_SetWindowPosition(_window->window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  }
  const std::string title =
      _what + "  " + std::to_string(_exhibit->frame()) + "/" + std::to_string(_exhibit->frameCount());
  SDL_SetWindowTitle(_window->window, title.c_str());

  // This surface borrows the bitmap's pixels, so the picture must live until it is freed. Its
  // format has no alpha, so the pixels are copied without blending.
  SDL_Surface* source = SDL_CreateRGBSurfaceWithFormatFrom(shown.data(), shown.width(), shown.height(), 32,
                                                           shown.strideBytes(), SDL_PIXELFORMAT_RGB888);
  // Fetched anew each time and after resizing, because a change of size makes SDL's earlier window
  // surface invalid.
  SDL_Surface* target = SDL_GetWindowSurface(_window->window);
  if (source && target) SDL_BlitSurface(source, nullptr, target, nullptr);
  SDL_FreeSurface(source);
  SDL_UpdateWindowSurface(_window->window);
}

void Viewer::run() {
  Display beat(1, 1);  // lets playing clips run
  Uint32 lookedAtMs = SDL_GetTicks();
  while (true) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
      // Any event leads to a new drawing, which also restores a window that was covered.
      _changed = true;
      if (event.type == SDL_QUIT) return;
      if (event.type == SDL_KEYDOWN && !press(event.key.keysym.sym)) return;
    }
    // The unsigned difference stays right when the tick counter wraps round to 0.
    if (SDL_GetTicks() - lookedAtMs > LookForChangesMs) {
      openAgain();
      lookedAtMs = SDL_GetTicks();
    }
    // Taken before the beat, since both the beat and advance() can change the frame.
    const int before = _exhibit->frame();
    beat.frame();
    if (_playing) _exhibit->advance();
    if (_changed || _exhibit->frame() != before) show();
    _changed = false;
    SDL_Delay(FrameMs);
  }
}
