/*
 * Attaches a ScrollHandler to an object and turns each later request into a TouchScrollEvent
 * dispatched on that same object. Nothing is stored here: the object's listeners are the only link
 * to its handler, so there is no table of scrolled objects to keep in step. setTouchScroll
 * therefore has to come before the other calls, and again after clearTouchScroll if the object is
 * to scroll once more.
 */
#include "game/kit/ui/TouchScroll.h"

#include <utility>

#include "game/kit/ui/ScrollHandler.h"
#include "game/kit/ui/TouchScrollEvent.h"
#include "platform/core/SceneNode.h"

void TouchScroll::setTouchScroll(const Node& object, int windowHeight, int contentHeight,
                                 const std::shared_ptr<EventDispatcher>& eventSource,
                                 const Callback<>& onUpdate, bool horizontal, std::vector<double> snapPoints,
                                 bool snapCanLoop, const Callback<>& onScrollComplete) {
  // Clearing first lets a second call replace the former handler; otherwise two of them would
  // answer the same events and move the same object.
  clearTouchScroll(object);
  // The pointer that make returns is dropped, so from here on the handler is reached only through
  // events on the object.
  make<ScrollHandler>(object, ScrollHandler::Options{.windowHeight = windowHeight,
                                                     .contentHeight = contentHeight,
                                                     .eventSource = eventSource,
                                                     .onUpdate = onUpdate,
                                                     .horizontal = horizontal,
                                                     .snapPoints = std::move(snapPoints),
                                                     .snapCanLoop = snapCanLoop,
                                                     .onScrollComplete = onScrollComplete});
}

void TouchScroll::clearTouchScroll(const Node& object) {
  TouchScrollEvent event(TouchScrollEvent::Clear);
  object->dispatchEvent(event);
}

void TouchScroll::setContentHeight(const Node& object, int contentHeight) {
  TouchScrollEvent event(TouchScrollEvent::Resize);
  event.ContentHeight = contentHeight;
  object->dispatchEvent(event);
}

void TouchScroll::setContentPosition(const Node& object, double position) {
  TouchScrollEvent event(TouchScrollEvent::Jump);
  event.Position = position;
  object->dispatchEvent(event);
}

void TouchScroll::AutoScrollContentTo(const Node& object, double position, double timeSeconds,
                                      const Callback<>& onComplete) {
  TouchScrollEvent event(TouchScrollEvent::AutoScrollTo);
  event.Position = position;
  // The duration and the callback travel inside the event, since dispatchEvent takes nothing else.
  event.ScrollTime = timeSeconds;
  event.OnComplete = onComplete;
  object->dispatchEvent(event);
}

void TouchScroll::enableBoundCheck(const Node& object, bool enabled) {
  TouchScrollEvent event(TouchScrollEvent::Bounds);
  event.BoundCheck = enabled;
  object->dispatchEvent(event);
}

void TouchScroll::pauseTouchScroll(const Node& object) {
  TouchScrollEvent event(TouchScrollEvent::Pause);
  object->dispatchEvent(event);
}

void TouchScroll::resumeTouchScroll(const Node& object) {
  TouchScrollEvent event(TouchScrollEvent::Resume);
  object->dispatchEvent(event);
}
