#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "game/kit/ui/TouchScrollEvent.h"
#include "platform/core/EventDispatcher.h"

class DisplayContainer;
class GenericEaser;
class PointerEvent;
class SceneNode;

// The scroller of one object; see TouchScroll. The object keeps it alive and sends it messages.
class ScrollHandler : public Object {
 public:
  struct Options {
    int windowHeight = 0;
    int contentHeight = 0;
    std::shared_ptr<EventDispatcher> eventSource;
    Callback<> onUpdate;
    bool horizontal = false;
    std::vector<double> snapPoints;
    bool snapCanLoop = true;
    Callback<> onScrollComplete;
  };
  ScrollHandler(const std::shared_ptr<SceneNode>& object, Options options);
  void setUp() override;

 private:
  // Messages.
  std::vector<std::pair<const char*, Listener>> messages();
  void onClear();
  void onResize(TouchScrollEvent& event);
  void onJump(TouchScrollEvent& event);
  void onAutoScroll(TouchScrollEvent& event);
  void onPause() { _paused = true; }
  void onResume() { _paused = false; }
  void onBoundCheck(TouchScrollEvent& event) { _boundCheck = event.BoundCheck; }
  void finishAutoScroll();

  // The finger.
  double fingerPosition() const;
  void onPress();
  void onMove(PointerEvent& event);
  void onRelease();

  // Motion. Both answer whether it has come to rest.
  void onFrame();
  bool moveFreely();
  bool closeGap();
  void updateScroll(double distance);

  void setSnapPoint(bool animated);
  double getSnapPointClosestTo(double target) const;

  const char* axis() const;
  double position() const;
  void setPosition(double position);
  double lowest() const;

  std::weak_ptr<SceneNode> _object;
  std::weak_ptr<EventDispatcher> _eventSource;
  std::weak_ptr<DisplayContainer> _stage;
  int _windowHeight, _contentHeight;
  bool _horizontal;
  std::vector<double> _snapPoints;  // the largest first
  bool _snapCanLoop;
  Callback<> _onUpdate, _onScrollComplete;

  int _initialPos = 0;
  double _drag = 0;
  double _velocity = 0;  // units per displayed frame
  double _snapDestination = 0;
  bool _boundCheck = true;
  bool _shouldSnap = false;        // moves towards the snap destination
  bool _triggerSnap = false;       // picks one when slow enough
  bool _owesSnap = false;          // the finger has stopped it on its way to one
  bool _dragging = false;          // follows the finger
  bool _triggerMouseDown = false;  // pressed, but not yet dragged
  bool _paused = false;
  int _mouseDownPos = 0;
  int _lastPos = 0;       // of the finger
  int _lastFramePos = 0;  // of the object
  std::shared_ptr<GenericEaser> _autoScroll;
  Callback<> _autoScrollDone;
};
