/*
 * Shows one frame range of a character at a time and leads her from breeze to gale. The breeze and
 * the pose each wait for a timer; the two transitions play once and call the next state at their
 * end. All changes of the visible movie go through `setState`.
 */
#include "game/screens/wheel/Zephrine.h"

#include "framework/TimeMan.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortMovie.h"

namespace {

constexpr struct {
  std::string_view state;
  int first, last;
  WheelArt::Plays plays;
} ZephrineMovies[] = {
    {Zephrine::STATE_IDLE, 0, 0, WheelArt::Plays::Once},
    {Zephrine::STATE_BREEZY, 1, 4, WheelArt::Plays::Looping},
    {Zephrine::STATE_TRANSITION, 5, 7, WheelArt::Plays::Once},
    {Zephrine::STATE_POSE, 8, 14, WheelArt::Plays::Looping},
    {Zephrine::STATE_TRANSITION2, 15, 16, WheelArt::Plays::Once},
    {Zephrine::STATE_WINDY, 17, 25, WheelArt::Plays::Looping},
};

constexpr double ZephrineHoldsSeconds = 1;  // the breeze, and the pose

}  // namespace

void Zephrine::setUp() {
  constexpr double ZEPHRINE_SCALE = 0.85, ZEPHRINE_START_Y = 10, ShadowScale = 0.75;
  constexpr Point ShadowPlace{180, 208}, FrameOrigin{200, 60};
  name = "zephrine";
  interactive = false;
  addImage(WheelArt::characterPicture("Zephrine_Shadow"), ShadowPlace.x, ShadowPlace.y, -ShadowScale,
           ShadowScale);
  for (const auto& [state, first, last, plays] : ZephrineMovies) {
    const auto movie = _movies[state] = addChild(WheelArt::movie("Zephrine", first, last, plays));
    movie->setOffsetX(FrameOrigin.x);
    movie->setOffsetY(FrameOrigin.y);
    movie->setY(ZEPHRINE_START_Y);
    movie->setScaleX(ZEPHRINE_SCALE);
    movie->setScaleY(ZEPHRINE_SCALE);
  }
  setState(STATE_STOP);
}

void Zephrine::setState(std::string_view state, const Callback<>& onPlayed) {
  _state = state;
  // Cancelled at each change, or a wait begun by an earlier state would break into the new one,
  // for instance into idle a second after the breeze began.
  TimeMan::cancelCall(bind(&Zephrine::startTransition));
  TimeMan::cancelCall(bind(&Zephrine::startTransition2));
  // STATE_STOP has no movie in the map, so it hides and stops them all. `onPlayed` goes to the one
  // movie that is shown.
  for (const auto& [itsState, movie] : _movies) {
    movie->visible = state == itsState;
    movie->visible ? movie->play(onPlayed) : movie->stop();
  }
}

void Zephrine::startBreezy() {
  setState(STATE_BREEZY);
  TimeMan::callAfter(bind(&Zephrine::startTransition), ZephrineHoldsSeconds);
}

void Zephrine::startTransition() {
  setState(STATE_TRANSITION, bind(&Zephrine::startPose));
}

void Zephrine::startPose() {
  setState(STATE_POSE);
  TimeMan::callAfter(bind(&Zephrine::startTransition2), ZephrineHoldsSeconds);
}

void Zephrine::startTransition2() {
  setState(STATE_TRANSITION2, bind(&Zephrine::startWindy));
}
