#pragma once

#include <memory>
#include <vector>

#include "platform/core/EventDispatcher.h"

class SceneNode;

// Drag-and-fling scrolling of anything in the GPU scene or on the display tree, along one axis. The object
// moves under a window that the caller clips:
//
//   TouchScroll::setTouchScroll(list, 400, rows * RowHeight, target, bind(&List::onScroll));
//
// Where the object stands at that moment is the start; scrolling makes its y (or x) smaller. With snap points
// it comes to rest on the nearest one. Motion counts displayed frames and goes on while the game is paused.
//
// Both functions' objects are held weakly: onUpdate is called after every move, onScrollComplete at rest. An
// object without scrolling ignores all calls but the first.
class TouchScroll {
 public:
  using Node = std::shared_ptr<SceneNode>;

  TouchScroll() = delete;

  // Lengths along the axis, in units. eventSource: where a press starts a drag; none: the object itself.
  // snapPoints: positions; with snapCanLoop they repeat without end, the smallest one being the period.
  static void setTouchScroll(const Node& object, int windowHeight, int contentHeight,
                             const std::shared_ptr<EventDispatcher>& eventSource = nullptr,
                             const Callback<>& onUpdate = {}, bool horizontal = false,
                             std::vector<double> snapPoints = {}, bool snapCanLoop = true,
                             const Callback<>& onScrollComplete = {});
  static void clearTouchScroll(const Node& object);

  static void setContentHeight(const Node& object, int contentHeight);
  // Jumps there, and on to the nearest snap point.
  static void setContentPosition(const Node& object, double position);
  static void AutoScrollContentTo(const Node& object, double position, double timeSeconds = 1,
                                  const Callback<>& onComplete = {});
  // Off: the object may be moved without end, as a carousel is.
  static void enableBoundCheck(const Node& object, bool enabled);
  // The finger is ignored; motion under way goes on.
  static void pauseTouchScroll(const Node& object);
  static void resumeTouchScroll(const Node& object);
};
