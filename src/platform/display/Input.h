#pragma once

#include <string>

#include "platform/core/Event.h"

class DisplayObject;

// Pointer events: "mouseDown", "mouseUp", "click", "doubleClick", "mouseMove", "mouseWheel", "mouseOver",
// "mouseOut", "rollOver", "rollOut". They go down the display tree to their target and up again; when no node
// takes them the target is the display root, where the GPU scene listens. The two rolls tell a node that the
// pointer has come onto it or its children or has left them all; they reach that node only.
class PointerEvent : public Event {
 public:
  PointerEvent(std::string type, double stageX, double stageY, bool buttonDown = false)
      : Event(std::move(type)), stageX(stageX), stageY(stageY), buttonDown(buttonDown) {
    bubbles = this->type != "rollOver" && this->type != "rollOut";
  }

  double stageX;  // px of the display
  double stageY;
  double localX = 0;  // in the coordinates of whoever handles it; writable
  double localY = 0;
  double wheelDelta = 0;
  bool buttonDown;
};

namespace key {
constexpr int Backspace = 8, Tab = 9, Enter = 13, Escape = 27, End = 35, Home = 36, Left = 37, Up = 38,
              Right = 39, Down = 40, Delete = 46, BackQuote = 192, Back = 16777238;
}

// "keyDown" and "keyUp": to the focused node, up its parents, then to the application's handlers.
class KeyEvent : public Event {
 public:
  KeyEvent(std::string type, int keyCode, int charCode)
      : Event(std::move(type)), keyCode(keyCode), charCode(charCode) {
    bubbles = true;
  }
  int keyCode;
  int charCode;
};

// "pan": two fingers moved together, by these px. Sent to the node under them.
class PanEvent : public Event {
 public:
  PanEvent(double offsetX, double offsetY) : Event("pan"), offsetX(offsetX), offsetY(offsetY) {
    bubbles = true;
  }
  double offsetX;
  double offsetY;
};
