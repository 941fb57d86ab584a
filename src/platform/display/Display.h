#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/display/Bitmap.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/Input.h"

// The screen: its size, its beat and the root of the display tree. The main loop (a window, `drive` or a
// test) calls `frame` once per displayed frame and hands in what the pointer and the keys do.
class Display {
 public:
  // The clock tells two clicks from a double click.
  Display(int widthPx, int heightPx, std::shared_ptr<Clock> clock = std::make_shared<SystemClock>());
  ~Display();
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

  int width() const { return _width; }  // px, constant from then on
  int height() const { return _height; }
  const std::shared_ptr<DisplayContainer>& root() const { return _root; }

  Quality quality = Quality::High;
  double frameRate = 60;      // declared by the application
  bool isUnseenStep = false;  // the running frame only makes up for lost time: nothing need be drawn

  // Tells every "enterFrame" listener, and "exitFrame" listeners after them (drawing).
  void frame();

  // Pointer, in px. Answers the node that took the event (the root when none did); good until the next call.
  // Each press and each release is an event of its own, also of several fingers between two frames.
  DisplayObject* pointerDown(double x, double y);
  DisplayObject* pointerMove(double x, double y);
  DisplayObject* pointerUp(double x, double y);
  DisplayObject* pointerWheel(double x, double y, double delta);
  // Two fingers moved together by these px.
  DisplayObject* pointerPan(double x, double y, double offsetX, double offsetY);
  Point pointer() const { return _pointer; }
  bool pointerIsDown() const { return !_pressed.empty(); }
  bool showsHandCursor() const;

  // Keys. Answers false when a handler prevented the default action.
  bool keyDown(int keyCode, int charCode = 0);
  bool keyUp(int keyCode, int charCode = 0);
  void typeText(std::string_view text);  // into the focused field

  // Releases a pressed pointer and all held keys (before going to the background). No click comes of it.
  void releaseAll();

  // Only presses and the program move the focus; the Tab key doesn't.
  DisplayObject* focus() const;        // none when the focused node has left the display
  void setFocus(DisplayObject* node);  // dispatches "focusOut", "focusIn"
  // The player has put away the soft keyboard, which the window shows while a node that takes text has the
  // focus: that node hears "softKeyboardDismissed" and loses the focus.
  void softKeyboardDismissed();

  // Draws the tree over the given picture, or over nothing.
  void drawOver(Bitmap& picture);

 private:
  using Node = std::shared_ptr<DisplayObject>;

  Node nodeAt(double x, double y) const;
  DisplayObject* send(PointerEvent&& event, Node target);
  void moveOver(const Node& target);
  void roll(const Node& from, const Node& to);
  void click(const Node& pressed, const Node& released);
  bool sendKey(std::string_view type, int keyCode, int charCode);

  int _width, _height;
  std::shared_ptr<Clock> _clock;
  std::shared_ptr<DisplayContainer> _root;
  Point _pointer;
  std::vector<Node> _pressed;  // one for each finger
  Node _lastTaker;
  std::weak_ptr<DisplayObject> _over, _focus, _lastClicked;
  std::int64_t _lastClickAtMs = 0;
  std::vector<int> _keysDown;
};
