/*
 * Runs the program's main loop in an SDL window. Each round notices sleep, passes SDL's events on
 * to the display and the application, hands over links from later starts, adjusts keyboard and
 * cursor and delivers what is waiting. Then it either rests briefly, when the window is not seen,
 * or takes the steps that the pacer grants, shows the picture and sleeps until the next one.
 * Handlers mostly just set state such as _minimised, _locked and _link, which later parts of the
 * round act upon.
 */
#include "platform/window/GameWindow.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/core/Timer.h"
#include "platform/data/Files.h"
#include "platform/display/Display.h"
#include "platform/display/Input.h"
#include "platform/gpu/GlWindow.h"
#include "platform/services/Application.h"
#include "platform/window/KeyCodes.h"

namespace {

constexpr int WorkThreads = 2;
constexpr int HiddenRoundMs = 20;  // how long an answer may wait while nothing is shown

double nowMs() {
  using namespace std::chrono;
  return duration<double, std::milli>(steady_clock::now().time_since_epoch()).count();
}

// The device's clock goes on while the machine sleeps, the pacer's stands still.
double clockLeadMs() {
  // Only changes of this difference mean anything: it is steady while the machine runs and grows
  // by the time slept.
  return static_cast<double>(Platform::the().clock->runTimeMs()) - nowMs();
}

std::shared_ptr<GlWindow> openWindow(const HostOptions& options) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");         // fingers come as fingers
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that gives the window the keys counts
  SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the program has a say
  // Task bars name the program by its window's class.
  for (const char* windowClass : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    SDL_setenv(windowClass, options.title.c_str(), 0);
  // Opened after the hints and variables, so that SDL finds them in place. The 0 given to
  // SDL_setenv leaves a class alone that the environment already names.
  return std::make_shared<GlWindow>(GlWindow::Options{.title = options.title,
                                                      .width = options.width,
                                                      .height = options.height,
                                                      .wholeScreen = options.wholeScreen});
}

// Of several moves in a row only the last one matters.
bool mouseMovesOn() {
  SDL_Event next;
  // Peeks without removing, and looks at the very next event only. A press between two moves thus
  // keeps the move before it, and the press lands in the right place.
  return SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
         next.type == SDL_MOUSEMOTION;
}

void setIcon(const GlWindow& window, const std::string& file) {
  const auto bytes = file.empty() ? std::nullopt : Platform::the().files->read(Files::Root::Package, file);
  const auto icon = bytes ? decodePicture(*bytes) : nullptr;
  if (!icon) return;
  // The surface borrows the icon's pixels, so `icon` has to outlive it. SDL makes its own copy for
  // the window, and the surface can go at once.
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
      icon->data(), icon->width(), icon->height(), 32, icon->width() * 4, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetWindowIcon(window.sdl(), surface);
  SDL_FreeSurface(surface);
}

double pixelsPerInch(const GlWindow& window) {
  float diagonal = 0;
  const int screen = SDL_GetWindowDisplayIndex(window.sdl());
  // 0 stands for unknown.
  return SDL_GetDisplayDPI(screen, &diagonal, nullptr, nullptr) == 0 ? diagonal : 0;
}

Display& display() {
  return *Platform::the().display;
}

}  // namespace

GameWindow::GameWindow(const HostOptions& options)
    : Host(options, openWindow(options), WorkThreads),
      _laterStarts(options.laterStarts),
      _notifications(std::make_shared<DesktopNotifications>(options.title)),
      _arrow(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW), SDL_FreeCursor),
      _hand(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND), SDL_FreeCursor) {
  setIcon(*window(), options.icon);
  // The object exists in any case, since run calls it; it is offered to the program only if the
  // host brings no service of its own. Otherwise its list just stays empty.
  if (!options.services.notifications) Platform::the().notifications = _notifications;
  Application& application = *Platform::the().application;
  application.device.pixelsPerInch = pixelsPerInch(*window());
  application.copyText = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
}

void GameWindow::run() {
  const auto application = Platform::the().application;
  deliver();  // the launch comes before the window's first events
  // Needed before the first noticeSleep, which would take the whole difference between the two
  // clocks for sleep.
  _clockLeadMs = clockLeadMs();
  while (!application->exitRequested) {
    noticeSleep();
    readEvents();
    heedLaterStarts();
    updateSoftKeyboard();
    updateCursor();
    deliver();
    // An event or a delivery may have asked for the end; no further step is taken then.
    if (application->exitRequested) return;
    if (!isSeen()) {
      _notifications->run(Platform::the().clock->wallClockMs());
      // Returns early when an event arrives. With a null pointer SDL leaves the event in the
      // queue, where readEvents finds it in the next round.
      SDL_WaitEventTimeout(nullptr, HiddenRoundMs);
      continue;
    }
    display().isUnseenStep = true;
    // Makes up for steps that are behind, all but the last, which belongs to frame() below. If the
    // pacer grants 3, two run here unseen and the third is shown.
    for (int steps = _pacer.takeSteps(nowMs(), display().frameRate); steps > 1; --steps) display().frame();
    display().isUnseenStep = false;
    // When the frame was left out there must be no swap, so the window goes on showing the one
    // before.
    if (frame()) window()->swap();
    // The cast cuts 15.9 to 15. Waking that little bit early does no harm, as the pacer grants a
    // step at any time.
    SDL_Delay(static_cast<Uint32>(_pacer.waitMs(nowMs(), display().frameRate)));
  }
}

void GameWindow::noticeSleep() {
  constexpr double LeastMs = 2000;
  const double lead = clockLeadMs();
  // The growth since the last round, so each sleep is told once. A lead that goes from 5000 to
  // 65000 wakes the program with 60000, while a drift of up to 2000 is passed over.
  const double sleptMs = lead - std::exchange(_clockLeadMs, lead);
  if (sleptMs > LeastMs) Platform::the().application->wakeUp(sleptMs);
}

void GameWindow::readEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_MOUSEMOTION && mouseMovesOn()) continue;
    handle(event);
  }
  // The lock is asked for once a round instead of coming as an event, and only a change is passed
  // on.
  const bool wasLocked = std::exchange(_locked, _screenLock.locked());
  if (_locked != wasLocked) updatePresence();
}

void GameWindow::heedLaterStarts() {
  // Empties the queue. Each start brings the window to the front, one with an empty link does no
  // more than that, and of several links the last one stays.
  while (const auto link = _laterStarts ? _laterStarts->next() : std::nullopt) {
    if (_minimised) SDL_RestoreWindow(window()->sdl());
    SDL_RaiseWindow(window()->sdl());
    if (!link->empty()) _link = *link;
  }
  // A restored window counts as seen only after its event has been read, so the link may wait here
  // for some rounds.
  if (_link.empty() || !isSeen()) return;
  // The exchange empties _link before the listeners run, so the link is told once.
  InvokeEvent invoke("standard", {std::exchange(_link, {}), "commandLine"});
  Platform::the().application->dispatchEvent(invoke);
}

void GameWindow::updatePresence() {
  Application& application = *Platform::the().application;
  isSeen() ? application.returnFromBackground() : application.enterBackground();
}

// Without a soft keyboard text is always taken from the real one.
void GameWindow::updateSoftKeyboard() {
  if (!SDL_HasScreenKeyboardSupport()) return;
  const bool wasShown = std::exchange(_softKeyboardShown, SDL_IsScreenKeyboardShown(window()->sdl()));
  // The keyboard has gone although a text field still wants it, so the user put it away. When the
  // program stops it, _softKeyboardWanted is already false. The focus is read after this call,
  // which may change it.
  if (wasShown && !_softKeyboardShown && _softKeyboardWanted) display().softKeyboardDismissed();

  const DisplayObject* const focused = display().focus();
  const bool wanted = focused && focused->takesText();
  // SDL is told about changes only, not in every round.
  if (std::exchange(_softKeyboardWanted, wanted) == wanted) return;
  wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

void GameWindow::updateCursor() {
  SDL_Cursor* const wanted = (display().showsHandCursor() ? _hand : _arrow).get();
  // A cursor that could not be created is null, and the present one then stays.
  if (wanted && SDL_GetCursor() != wanted) SDL_SetCursor(wanted);
}

void GameWindow::handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:  // a signal
      return Platform::the().application->shutDown();
    case SDL_WINDOWEVENT:
      return handleWindow(event.window);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return handleKey(event.key);
    case SDL_TEXTINPUT:
      // SDL sends the text after the key press that made it. If the display refused that press,
      // its letter must not arrive either.
      if (!_typingPrevented) display().typeText(event.text.text);
      return;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return handleFinger(event.tfinger);
    default:
      return handleMouse(event);
  }
}

void GameWindow::handleWindow(const SDL_WindowEvent& event) {
  Application& application = *Platform::the().application;
  switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      // Hidden and minimised share one flag, and either of shown and restored clears it.
      _minimised = true;
      return updatePresence();
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED:
      _minimised = false;
      return updatePresence();
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return application.loseFocus();
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      // Focus is not announced while the window is out of sight.
      if (isSeen()) application.gainFocus();
      return;
    case SDL_WINDOWEVENT_CLOSE:
      return application.closeWindow();
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return window()->fit();
    default:
      return;
  }
}

void GameWindow::handleKey(const SDL_KeyboardEvent& event) {
  KeyCodes codes = keyCodes(event.keysym.sym);
  const bool shift = event.keysym.mod & KMOD_SHIFT;
  if (shift && codes.key == key::BackQuote) codes.character = '~';  // the developer console tells them apart
  if (event.type == SDL_KEYUP) {
    if (codes.key) display().keyUp(codes.key, codes.character);
    return;
  }
  // A key without a code is not offered to the display but counts as wanted, so that its text
  // still gets through.
  const bool wanted = !codes.key || display().keyDown(codes.key, codes.character);
  _typingPrevented = !wanted;
  // Only when the display has not used the key for itself.
  if (wanted && codes.key == key::Back) SDL_MinimizeWindow(window()->sdl());  // leaves the program
}

void GameWindow::handleMouse(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEMOTION: {
      const Point at = window()->displayPoint(event.motion.x, event.motion.y);
      display().pointerMove(at.x, at.y);
      return;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      // Other buttons do nothing.
      if (event.button.button != SDL_BUTTON_LEFT) return;
      const Point at = window()->displayPoint(event.button.x, event.button.y);
      event.type == SDL_MOUSEBUTTONDOWN ? display().pointerDown(at.x, at.y) : display().pointerUp(at.x, at.y);
      return;
    }
    case SDL_MOUSEWHEEL: {
      // The wheel turns at the last known place of the pointer.
      const Point at = display().pointer();
      display().pointerWheel(at.x, at.y, event.wheel.preciseY);
      return;
    }
    default:
      return;
  }
}

void GameWindow::handleFinger(const SDL_TouchFingerEvent& event) {
  int width = 0, height = 0;  // fingers come in parts of the window
  SDL_GetWindowSize(window()->sdl(), &width, &height);
  // SDL gives 0 to 1 across the window: 0.5 in a window 1280 wide is 640, which displayPoint then
  // turns into the display's own measure.
  const Point at = window()->displayPoint(event.x * width, event.y * height);
  if (event.type == SDL_FINGERDOWN) {
    display().pointerDown(at.x, at.y);
  } else if (event.type == SDL_FINGERUP) {
    display().pointerUp(at.x, at.y);
  } else if (SDL_GetNumTouchFingers(event.touchId) == 2) {
    // Each of the two reports its own half of a common way.
    const Point from = window()->displayPoint((event.x - event.dx) * width, (event.y - event.dy) * height);
    // If both fingers go down by 10, two events of 10 / 2 = 5 arrive, and together they pan by 10.
    // `from` is where this finger was before the move.
    display().pointerPan(at.x, at.y, (at.x - from.x) / 2, (at.y - from.y) / 2);
  } else {
    display().pointerMove(at.x, at.y);
  }
}
