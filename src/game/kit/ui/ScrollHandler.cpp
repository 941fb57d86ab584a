/*
 * Moves one object along x or y between its place at set-up, which is the upper limit, and
 * lowest(). Drags and jumps move it at once; the other input mostly sets flags and speeds that
 * onFrame acts on. Each frame runs one motion: a tween, a drag whose speed is measured, or a free
 * run that slows down, springs back from an end and closes in on a snap point. setUp hooks all
 * listeners, and onClear takes them off and lets the object go.
 */
#include "game/kit/ui/ScrollHandler.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <utility>

#include "framework/AppBase.h"
#include "framework/easing/GenericEaser.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "platform/display/Input.h"
#include "renderer/elements/VortElementContainer.h"

namespace {

constexpr double TriggerDistance = 15;      // of the finger, before the object follows
constexpr double SnapTriggerVelocity = 10;  // below it a snap point is picked
constexpr double MaxSnapDelta = 30;
constexpr double MaxStretch = 60;  // past either end
// What is left of the speed after a frame; long content runs longer.
constexpr double DragBase = 0.8, DragVariance = 0.02, DragMax = 0.95;
constexpr double FlingFactor = 2;
constexpr double GapShare = 0.5;  // of a gap that closes in one frame

// The object's x and y count in its parent's units, so the finger is brought there too; without a
// parent the point stays as it is.
template <class Node>
Point toParent(const Node& node, Point px) {
  return node.parent() ? node.parent()->globalToLocal(px) : px;
}

}  // namespace

ScrollHandler::ScrollHandler(const std::shared_ptr<SceneNode>& object, Options options)
    : _object(object),
      _eventSource(options.eventSource ? options.eventSource : object),
      _windowHeight(options.windowHeight),
      _contentHeight(options.contentHeight),
      _horizontal(options.horizontal),
      _snapPoints(std::move(options.snapPoints)),
      _snapCanLoop(options.snapCanLoop),
      _onUpdate(options.onUpdate.weak()),
      _onScrollComplete(options.onScrollComplete.weak()) {}

void ScrollHandler::setUp() {
  // Scrolling runs towards smaller values, so largest first puts the points in the order in which
  // they are reached, and the last one gives the length of a round.
  std::sort(_snapPoints.begin(), _snapPoints.end(), std::greater<>());
  _initialPos = static_cast<int>(position());
  const double screen = _horizontal ? AppBase::ScreenWidth : AppBase::ScreenHeight;
  // Content five screens long keeps 0.9 of its speed per frame; from seven and a half screens on,
  // the cap of 0.95 holds. It is set once, and a later resize leaves it alone.
  _drag = std::min(DragBase + DragVariance * _contentHeight / screen, DragMax);

  _stage = Platform::the().display->root();
  _stage.lock()->addEventListener("enterFrame", bind(&ScrollHandler::onFrame));
  _eventSource.lock()->addEventListener("mouseDown", bind(&ScrollHandler::onPress));
  for (const auto& [message, handler] : messages()) {
    _object.lock()->addEventListener(message, handler, {.strong = true});
  }
}

// One list for adding and removing, so that onClear takes off just what setUp has put on.
std::vector<std::pair<const char*, Listener>> ScrollHandler::messages() {
  return {{TouchScrollEvent::Clear, bind(&ScrollHandler::onClear)},
          {TouchScrollEvent::Resize, bind(&ScrollHandler::onResize)},
          {TouchScrollEvent::Jump, bind(&ScrollHandler::onJump)},
          {TouchScrollEvent::AutoScrollTo, bind(&ScrollHandler::onAutoScroll)},
          {TouchScrollEvent::Pause, bind(&ScrollHandler::onPause)},
          {TouchScrollEvent::Resume, bind(&ScrollHandler::onResume)},
          {TouchScrollEvent::Bounds, bind(&ScrollHandler::onBoundCheck)}};
}

// Messages.

void ScrollHandler::onClear() {
  if (const auto tween = std::exchange(_autoScroll, nullptr)) tween->terminate();
  if (const auto stage = _stage.lock()) {
    stage->removeEventListener("enterFrame", bind(&ScrollHandler::onFrame));
    stage->removeEventListener("mouseMove", bind(&ScrollHandler::onMove), true);
    stage->removeEventListener("mouseUp", bind(&ScrollHandler::onRelease), true);
  }
  if (const auto source = _eventSource.lock())
    source->removeEventListener("mouseDown", bind(&ScrollHandler::onPress));
  if (const auto object = _object.lock()) {
    for (const auto& [message, handler] : messages()) object->removeEventListener(message, handler);
  }
  _object.reset();
  _snapPoints.clear();
  _onUpdate = _onScrollComplete = _autoScrollDone = nullptr;
}

void ScrollHandler::onResize(TouchScrollEvent& event) {
  _contentHeight = event.ContentHeight;
  _onUpdate();
}

void ScrollHandler::onJump(TouchScrollEvent& event) {
  setPosition(event.Position);
  _velocity = 0;
  _dragging = false;
  // The snap looks from the new position, so the move has to come first.
  setSnapPoint(false);
  _onUpdate();
}

void ScrollHandler::onAutoScroll(TouchScrollEvent& event) {
  const auto object = _object.lock();
  if (!object) return;
  if (const auto tween = std::exchange(_autoScroll, nullptr)) tween->terminate();
  const double target =
      _boundCheck ? std::clamp<double>(event.Position, lowest(), _initialPos) : event.Position;
  _dragging = _triggerSnap = false;
  _velocity = 0;
  _autoScrollDone = event.OnComplete;
  _autoScroll = GenericEaser::ease(object, event.ScrollTime, GenericEaser::ACCELDEACCEL,
                                   Callback<>(bind(&ScrollHandler::finishAutoScroll)).weak())
                    ->addProp(axis(), position(), getSnapPointClosestTo(target));
}

void ScrollHandler::finishAutoScroll() {
  // The tween and its callback are both emptied before the call, as the callback may start the
  // next scroll and fill them again.
  _autoScroll.reset();
  std::exchange(_autoScrollDone, nullptr)();
  if (_autoScroll) return;  // on to the next place
  if (_snapPoints.empty()) {
    _onScrollComplete();
  } else {
    _triggerSnap = true;  // the next frame snaps in place and reports rest
  }
  _onUpdate();
}

// The finger.

double ScrollHandler::fingerPosition() const {
  const Point pointer = Platform::the().display->pointer();
  const Point px = _horizontal ? Point{pointer.x, 0} : Point{0, pointer.y};
  const auto object = _object.lock();
  Point units = px;
  if (const auto* const element = dynamic_cast<const VortElement*>(object.get()))
    units = toParent(*element, px);
  if (const auto* const node = dynamic_cast<const DisplayObject*>(object.get())) units = toParent(*node, px);
  return _horizontal ? units.x : units.y;
}

void ScrollHandler::onPress() {
  if (_paused) return;
  // A press cuts the scroll short but still completes it, callback included. With snap points this
  // sets _triggerSnap, which is taken over below as a snap owed.
  if (_autoScroll) {
    _autoScroll->terminate();
    finishAutoScroll();
  }
  if (const auto stage = _stage.lock()) {
    // Heard on their way down the tree: a dimmer under the finger lets none come up again.
    stage->addEventListener("mouseMove", bind(&ScrollHandler::onMove), {.capture = true});
    stage->addEventListener("mouseUp", bind(&ScrollHandler::onRelease), {.capture = true});
  }
  // Read before the flags are cleared: a tap that stops a snap has to resume it on release, even
  // without a drag.
  _owesSnap = _triggerSnap || _shouldSnap;
  _triggerSnap = _shouldSnap = false;
  _lastPos = _mouseDownPos = static_cast<int>(fingerPosition());
  _triggerMouseDown = true;
  _velocity = 0;
}

void ScrollHandler::onMove(PointerEvent& event) {
  const double finger = fingerPosition();
  if (!event.buttonDown) {
    _dragging = false;
  } else if (_triggerMouseDown && std::abs(finger - _mouseDownPos) >= TriggerDistance) {
    // The object doesn't catch up: it is taken where the finger is now.
    _triggerMouseDown = false;
    _dragging = true;
    // After a press at 100, a finger at 110 moves nothing; at 116 the drag starts from 116, and
    // 120 then scrolls by 4, not by 20.
    _lastPos = static_cast<int>(finger);
    _lastFramePos = static_cast<int>(position());
  }
  if (!_dragging || _paused) return;
  const double distance = finger - _lastPos;
  _lastPos = static_cast<int>(finger);
  if (distance == 0) return;
  updateScroll(distance);
  _onUpdate();
}

void ScrollHandler::onRelease() {
  // moveFreely reports rest only when a speed runs out or a gap closes, so a release at no speed
  // and without snap points has to report it here.
  if (_snapPoints.empty() && _velocity == 0) _onScrollComplete();
  if (_dragging || _owesSnap) _triggerSnap = true;
  _dragging = _triggerMouseDown = _owesSnap = false;
  _velocity *= FlingFactor;
}

// Motion, one displayed frame at a time.

void ScrollHandler::onFrame() {
  if (_object.expired()) return;
  if (_autoScroll) return _onUpdate();
  if (_dragging) {
    // The movement of the last frame becomes the speed at release: 12 units turn into a fling of
    // 24.
    _velocity = position() - _lastFramePos;
    _lastFramePos = static_cast<int>(position());
    return;
  }
  const double before = position();
  const bool rests = moveFreely();
  const bool moved = position() != before;
  if (rests) _onScrollComplete();
  if (moved) _onUpdate();
}

bool ScrollHandler::moveFreely() {
  updateScroll(_velocity);
  _velocity *= _drag;
  // With a drag of 0.8 a fling of 24 drops to 9.8 on the fourth frame, and only then is the
  // nearest snap point picked.
  if (_triggerSnap && std::abs(_velocity) < SnapTriggerVelocity) setSnapPoint(true);
  bool rests = false;
  if (_velocity != 0 && std::abs(_velocity) <= 1) {
    _velocity = 0;
    rests = !_shouldSnap;
  }
  // closeGap stands first because it must run even when the speed has just run out.
  return closeGap() || rests;
}

// Content past an end springs back, and a snap closes in on its point: by half of what is left each frame,
// and the last unit at once.
bool ScrollHandler::closeGap() {
  double target = 0, limit = std::numeric_limits<double>::infinity();
  if (_boundCheck && position() > _initialPos) {
    target = _initialPos;
  } else if (_boundCheck && position() < lowest()) {
    target = lowest();
  } else if (_shouldSnap && !_snapPoints.empty()) {
    target = _snapDestination;
    limit = MaxSnapDelta;
  } else {
    return false;
  }
  _velocity = 0;
  const double gap = target - position();
  if (std::abs(gap) >= 1) {
    // A snap 100 away moves 15 a frame, half of the capped 30; once within 30 the gap halves, as
    // from 20 to 10, 5 and 2.5. The way back from an end has no cap.
    updateScroll(std::clamp(gap, -limit, limit) * GapShare);
    return false;
  }
  setPosition(target);
  if (limit == MaxSnapDelta) _shouldSnap = false;
  return true;
}

void ScrollHandler::updateScroll(double distance) {
  const double to = position() + distance;
  // With ends at 0 and -300 the object can be pulled as far as 60 and -360.
  setPosition(_boundCheck ? std::clamp(to, lowest() - MaxStretch, _initialPos + MaxStretch) : to);
}

// Snap points.

void ScrollHandler::setSnapPoint(bool animated) {
  _triggerSnap = false;
  const bool isOutside = position() > _initialPos || position() < lowest();
  // Past an end no point is picked: closeGap brings the object back to that end.
  if (_snapPoints.empty() || (_boundCheck && isOutside)) return;
  _snapDestination = getSnapPointClosestTo(position());
  _shouldSnap = animated;
  if (!animated) setPosition(_snapDestination);
}

// Walks from the start along the snap points, round after round if they repeat, as long as they come nearer.
double ScrollHandler::getSnapPointClosestTo(double target) const {
  if (_snapPoints.empty()) return target;
  const double period = _snapPoints.back();
  const bool repeats = _snapCanLoop && period != 0;
  // A target above 0 is sought among the negated points: without bounds, points -100 and -200
  // answer 130 with 100.
  const bool mirrored = _snapCanLoop && target > 0;

  double best = _initialPos, distance = std::abs(target - best);
  if (_boundCheck && best == lowest()) return best;
  for (int round = 0; round == 0 || repeats; ++round) {
    for (const double point : _snapPoints) {
      const double place = point + round * period;
      const bool isLast = _boundCheck && place <= lowest();
      const double candidate = (isLast ? lowest() : place) * (mirrored ? -1 : 1);
      // A tie goes on to the later point; otherwise a first point equal to the start would end the
      // walk at once. With points -100 and -200, an end at -250 and a target of -160, the walk
      // takes -100, then -200, cuts the next round's -300 to -250, finds that farther away and
      // answers -200.
      if (std::abs(target - candidate) > distance) return best;
      best = candidate;
      if (isLast) return best;
      distance = std::abs(target - candidate);
    }
  }
  return best;
}

// Places.

const char* ScrollHandler::axis() const {
  return _horizontal ? "x" : "y";
}

double ScrollHandler::position() const {
  const auto object = _object.lock();
  return object ? object->property(axis()).value_or(0) : 0;
}

void ScrollHandler::setPosition(double position) {
  if (const auto object = _object.lock()) object->setProperty(axis(), position);
}

double ScrollHandler::lowest() const {
  // A start of 0, a window of 200 and content of 500 give -300. Content shorter than the window
  // gives the start itself, which leaves nothing to scroll.
  return std::min(_initialPos, _initialPos + _windowHeight - _contentHeight);
}
