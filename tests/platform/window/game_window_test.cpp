/*
 * Pushes SDL events into a real window on the offscreen driver and compares, in one list,
 * everything the program hears. Listeners on the display root and on the application write each
 * event down as text. The events are pushed from the first frame, after the window's own opening,
 * and the run lasts until the quit event at their end.
 */
#include "platform/window/GameWindow.h"

#include <gmock/gmock.h>

#include <cstdlib>

#include "platform/display/Display.h"
#include "platform/display/Input.h"
#include "platform/services/Application.h"
#include "platform/sound/SilentSound.h"

namespace {

SDL_Event button(Uint32 type, int x, int y) {
  SDL_Event event{};
  event.type = type;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = x;
  event.button.y = y;
  return event;
}

SDL_Event key(Uint32 type, SDL_Keycode code) {
  SDL_Event event{};
  event.type = type;
  event.key.keysym.sym = code;
  return event;
}

// Touch places are shares of the window: 0.25 and 0.5 in 200 by 100 become 50 and 50.
SDL_Event finger(Uint32 type, float x, float y) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.x = x;
  event.tfinger.y = y;
  return event;
}

SDL_Event windowEvent(SDL_WindowEventID id) {
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = static_cast<Uint8>(id);
  return event;
}

// Runs as usual but can be set ahead, so a long sleep of the machine takes no waiting.
struct SleepyClock : SystemClock {
  std::int64_t runTimeMs() const override { return SystemClock::runTimeMs() + sleptMs; }
  std::int64_t sleptMs = 0;
};

// What the system's events are to the program, in order.
TEST(GameWindow, PassesOnWhatTheWindowHears) {
  // Must come before the window is made, which is when SDL picks its driver.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  HostOptions options;
  options.width = 200;
  options.height = 100;
  options.userFolder = testing::TempDir() + "game_window";
  options.packageFolder = BUILD_DIR "/package";
  const auto clock = std::make_shared<SleepyClock>();
  // The window and the silent sound share this clock, so both see the jump.
  options.services.clock = clock;
  options.services.sound = std::make_shared<SilentSound>(options.services.clock);
  GameWindow window(options);

  std::vector<std::string> heard;
  const auto root = Platform::the().display->root();
  const auto hearPointer = [&](Event& event) {
    const auto& pointer = dynamic_cast<PointerEvent&>(event);
    heard.push_back(event.type + " " + std::to_string(static_cast<int>(pointer.stageX)) + " " +
                    std::to_string(static_cast<int>(pointer.stageY)));
  };
  const auto hearKey = [&](Event& event) {
    heard.push_back(event.type + " " + std::to_string(dynamic_cast<KeyEvent&>(event).keyCode));
    event.preventDefault();  // stays in the program
  };
  const auto hear = [&](Event& event) {
    heard.push_back(event.type);
    event.preventDefault();  // which keeps an open window from closing
  };
  for (const char* type : {"mouseDown", "mouseUp"}) root->addEventListener(type, Listener(hearPointer));
  for (const char* type : {"keyDown", "keyUp"}) root->addEventListener(type, Listener(hearKey));
  for (const char* type : {"activate", "deactivate", "displayActivate", "displayDeactivate", "closing"}) {
    Platform::the().application->addEventListener(type, Listener(hear));
  }

  // After the events of the window's own opening.
  const auto push = [&] {
    // One hour. The loop takes such a gap for a sleep and tells the program that it went away and
    // came back, ahead of the events below. Setting the same value again would cause no second
    // jump.
    clock->sleptMs = 3600000;
    SDL_Event events[] = {button(SDL_MOUSEBUTTONDOWN, 20, 30),
                          button(SDL_MOUSEBUTTONUP, 250, 30),  // outside
                          finger(SDL_FINGERDOWN, 0.5, 0.5),
                          finger(SDL_FINGERDOWN, 0.25, 0.5),
                          windowEvent(SDL_WINDOWEVENT_FOCUS_LOST),
                          windowEvent(SDL_WINDOWEVENT_MINIMIZED),
                          windowEvent(SDL_WINDOWEVENT_RESTORED),
                          key(SDL_KEYDOWN, SDLK_ESCAPE),
                          key(SDL_KEYUP, SDLK_ESCAPE),
                          windowEvent(SDL_WINDOWEVENT_CLOSE),
                          {.type = SDL_QUIT}};
    // SDL copies each event, so the local array may go when this returns.
    for (SDL_Event& event : events) SDL_PushEvent(&event);
  };
  root->addEventListener("enterFrame", Listener(push));
  // The close event is held back by preventDefault(), so it takes SDL_QUIT to get out of here.
  window.run();

  // The release at 250 lies outside the width of 200 and is still passed on. Two fingers are down
  // when the focus goes, so two releases come first, both at the last place touched, 50 50. Losing
  // the focus and being minimized then give one event each, and restoring undoes both.
  EXPECT_THAT(heard, testing::ElementsAre("activate", "displayActivate",          //
                                          "deactivate", "displayDeactivate",      // an hour's sleep
                                          "activate", "displayActivate",          //
                                          "mouseDown 20 30", "mouseUp 250 30",    //
                                          "mouseDown 100 50", "mouseDown 50 50",  //
                                          "mouseUp 50 50", "mouseUp 50 50",       // released for
                                          "displayDeactivate", "deactivate",      // the way out
                                          "activate", "displayActivate",          //
                                          "keyDown 16777238", "keyUp 16777238",   //
                                          "closing",                              //
                                          "deactivate", "displayDeactivate"));
}

}  // namespace
