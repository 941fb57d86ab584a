/*
 * Turns pointer, key and text input into events on the nodes of one tree, and paints that tree
 * over a picture. A press, move or release looks up the node under the point, tells nodes that the
 * pointer left or entered them, then sends its own event; a release is also matched with an
 * earlier press to make clicks. Handlers run inside these calls and may change tree or focus, so
 * targets are held by shared pointers and onStage() or focus() is asked again between events.
 */
#include "platform/display/Display.h"

#include <algorithm>

#include "platform/display/Canvas.h"
#include "platform/display/FrameEvents.h"

namespace {

constexpr int DoubleClickMs = 500;

std::shared_ptr<DisplayObject> shared(DisplayObject* node) {
  return node ? std::static_pointer_cast<DisplayObject>(node->shared_from_this()) : nullptr;
}

// What a press is on: shapes, pictures and captions are parts of their container, so the finger may come up
// on another one.
const DisplayObject* pressedThing(const DisplayObject& node) {
  // A caption pressed in a button and a release on the button's shape both give the button. Parts
  // that lie directly on the root stand for themselves, or all of them would count as one thing.
  const bool part = !node.takesText() && !dynamic_cast<const DisplayContainer*>(&node);
  return part && node.parent() && node.parent() != node.root() ? node.parent() : &node;
}

// The node and its ancestors, outermost last.
std::vector<std::shared_ptr<DisplayObject>> wayUp(std::shared_ptr<DisplayObject> node) {
  std::vector<std::shared_ptr<DisplayObject>> way;
  for (; node; node = shared(node->parent())) way.push_back(node);
  return way;
}

}  // namespace

Display::Display(int widthPx, int heightPx, std::shared_ptr<Clock> clock)
    : _width(widthPx), _height(heightPx), _clock(std::move(clock)), _root(make<DisplayContainer>()) {
  _root->_display = this;
  _root->_toldOnStage = true;
}

Display::~Display() {
  // The root is shared and may outlive the display.
  _root->_display = nullptr;
}

void Display::frame() {
  FrameEvents::dispatch("enterFrame");
  FrameEvents::dispatch("exitFrame");
}

Display::Node Display::nodeAt(double x, double y) const {
  const auto local = _root->reachedBy({x, y});
  DisplayObject* const taker = local ? _root->hit(*local) : nullptr;
  // Falls back to the root, so a pointer event has a target wherever it lands.
  return taker ? shared(taker) : _root;
}

DisplayObject* Display::send(PointerEvent&& event, Node target) {
  _lastTaker = std::move(target);
  // The member keeps the node alive for the caller, who gets a bare pointer, until another event
  // is sent. The local copy is needed as well: a handler may cause another event, which replaces
  // the member.
  const Node taker = _lastTaker;
  event.buttonDown = pointerIsDown();
  taker->dispatchEvent(event);
  return taker.get();
}

DisplayObject* Display::pointerDown(double x, double y) {
  _pointer = {x, y};
  const Node target = nodeAt(x, y);
  moveOver(target);
  _pressed.push_back(target);
  const auto focused = _focus.lock();
  if (target->takesText()) {
    setFocus(target.get());
  } else if (focused && focused->takesText()) {
    setFocus(nullptr);
  }
  return send({"mouseDown", x, y}, target);
}

DisplayObject* Display::pointerMove(double x, double y) {
  _pointer = {x, y};
  const Node target = nodeAt(x, y);
  moveOver(target);
  return send({"mouseMove", x, y}, target);
}

DisplayObject* Display::pointerUp(double x, double y) {
  _pointer = {x, y};
  const Node target = nodeAt(x, y);
  Node pressed;
  if (!_pressed.empty()) {
    // Of several fingers the one that was pressed here comes up; failing that, the first.
    const auto same = std::find_if(_pressed.begin(), _pressed.end(), [&](const Node& node) {
      return pressedThing(*node) == pressedThing(*target);
    });
    const auto finger = same == _pressed.end() ? _pressed.begin() : same;
    // Copied before the erase, since the click after mouseUp still needs the node.
    pressed = *finger;
    _pressed.erase(finger);
  }
  moveOver(target);
  DisplayObject* const taker = send({"mouseUp", x, y}, target);
  if (pressed) click(pressed, target);
  return taker;
}

DisplayObject* Display::pointerWheel(double x, double y, double delta) {
  _pointer = {x, y};
  PointerEvent event("mouseWheel", x, y);
  event.wheelDelta = delta;
  return send(std::move(event), nodeAt(x, y));
}

DisplayObject* Display::pointerPan(double x, double y, double offsetX, double offsetY) {
  // Leaves the pointer's position and the node it is over unchanged.
  _lastTaker = nodeAt(x, y);
  const Node taker = _lastTaker;
  PanEvent event(offsetX, offsetY);
  taker->dispatchEvent(event);
  return taker.get();
}

void Display::click(const Node& pressed, const Node& released) {
  const auto* const thing = pressedThing(*pressed);
  // The mouseUp handlers have run by now and may have taken the node off the stage.
  if (thing != pressedThing(*released) || !released->onStage()) return;
  send({"click", _pointer.x, _pointer.y}, released);

  const std::int64_t now = _clock->runTimeMs();
  const auto last = _lastClicked.lock();
  const bool second = last && pressedThing(*last) == thing && now - _lastClickAtMs <= DoubleClickMs;
  if (second && released->onStage()) send({"doubleClick", _pointer.x, _pointer.y}, released);
  // A double click uses up the pair: of clicks at 0, 300 and 600 ms the second makes a doubleClick
  // and the third counts as a first one again.
  _lastClicked = second ? nullptr : released;
  _lastClickAtMs = now;
}

void Display::moveOver(const Node& target) {
  const Node from = _over.lock();
  if (from == target) return;
  // Set before any event goes out, so a handler that moves the pointer again starts from the new
  // node.
  _over = target;
  if (from) send({"mouseOut", _pointer.x, _pointer.y}, from);
  roll(from, target);
  send({"mouseOver", _pointer.x, _pointer.y}, target);
}

// Nodes that hold both the old and the new place have not been left.
void Display::roll(const Node& from, const Node& to) {
  // Both ways are collected before the first event, so handlers that change the tree don't change
  // who is told. From B to C, both in A, B gets rollOut and C gets rollOver, but A neither.
  // Leaving goes from the inside out, entering from the outside in.
  const auto left = wayUp(from), entered = wayUp(to);
  const auto holds = [](const auto& way, const Node& node) {
    return std::find(way.begin(), way.end(), node) != way.end();
  };
  for (const Node& node : left) {
    if (!holds(entered, node)) send({"rollOut", _pointer.x, _pointer.y}, node);
  }
  for (auto node = entered.rbegin(); node != entered.rend(); ++node) {
    if (!holds(left, *node)) send({"rollOver", _pointer.x, _pointer.y}, *node);
  }
}

bool Display::showsHandCursor() const {
  const Node over = _over.lock();
  for (const DisplayObject* node = over.get(); node; node = node->parent()) {
    if (node->handCursor) return true;
  }
  return false;
}

bool Display::sendKey(std::string_view type, int keyCode, int charCode) {
  KeyEvent event{std::string(type), keyCode, charCode};
  const Node focused = shared(focus());
  (focused ? focused : _root)->dispatchEvent(event);
  return !event.defaultPrevented;
}

bool Display::keyDown(int keyCode, int charCode) {
  // A key that repeats is listed once, though its event is sent each time.
  if (std::find(_keysDown.begin(), _keysDown.end(), keyCode) == _keysDown.end()) _keysDown.push_back(keyCode);
  if (!sendKey("keyDown", keyCode, charCode)) return false;
  // The focus is asked for again, because a keyDown handler may have moved it. A prevented event
  // doesn't get this far.
  if (const Node focused = shared(focus())) focused->typeKey(keyCode);
  return true;
}

bool Display::keyUp(int keyCode, int charCode) {
  std::erase(_keysDown, keyCode);
  return sendKey("keyUp", keyCode, charCode);
}

void Display::typeText(std::string_view text) {
  if (const Node focused = shared(focus())) focused->typeText(text);
}

void Display::releaseAll() {
  // The list is emptied before the events, so handlers find no key held and can't disturb the
  // loop.
  const auto keys = std::exchange(_keysDown, {});
  for (const int keyCode : keys) sendKey("keyUp", keyCode, 0);
  while (!_pressed.empty()) {
    _pressed.pop_back();
    // Each release looks up its target anew, as the one before may have changed the tree. No click
    // follows.
    send({"mouseUp", _pointer.x, _pointer.y}, nodeAt(_pointer.x, _pointer.y));
  }
}

DisplayObject* Display::focus() const {
  const auto focused = _focus.lock();
  // A focused node that has left this display counts as no focus, though _focus still points to
  // it.
  return focused && focused->display() == this ? focused.get() : nullptr;
}

void Display::setFocus(DisplayObject* node) {
  const Node from = _focus.lock();
  if (from.get() == node) return;
  _focus = shared(node);
  const auto tell = [](const Node& whom, const char* type) {
    if (!whom) return;
    Event event(type);
    event.bubbles = true;
    whom->dispatchEvent(event);
  };
  tell(from, "focusOut");
  // A focusOut handler may have set another focus; then this node isn't told that it has it.
  if (focus() == node) tell(shared(node), "focusIn");
}

void Display::softKeyboardDismissed() {
  const Node focused = shared(focus());
  if (!focused || !focused->takesText()) return;
  focused->dispatch("softKeyboardDismissed");
  // The handler may have moved the focus already, and that choice stands.
  if (focus() == focused.get()) setFocus(nullptr);
}

void Display::drawOver(Bitmap& picture) {
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(
      reinterpret_cast<unsigned char*>(picture.data()), CAIRO_FORMAT_ARGB32, picture.width(),
      picture.height(), picture.strideBytes());
  // The canvas is a temporary and gone at the end of this statement, before the surface it draws
  // on is finished.
  Canvas(surface, Matrix(), quality).drawNode(*_root);
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);
}
