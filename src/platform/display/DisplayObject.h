#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Geometry.h"
#include "platform/core/SceneNode.h"
#include "platform/display/Filter.h"

class Canvas;
class DisplayContainer;
class Display;
class Stamp;

// A node of the display tree that lies above the GPU picture: menus, message boxes, text input, and the
// workshop in which authored art and texts are drawn into pictures. It works fully while it is not shown.
// A container owns its children; a child points back plainly.
//
// Events: "added", "removed", "addedToStage", "removedFromStage", "enterFrame" and "exitFrame" (one per
// displayed frame, for any node on or off the display), and the pointer and key events of Input.h.
class DisplayObject : public SceneNode {
 public:
  ~DisplayObject() override;

  std::string name;
  bool visible = true;
  // Takes the pointer; shapes, pictures and texts only if their container does, too.
  bool mouseEnabled = true;
  bool handCursor = false;  // while the pointer is on the node or anything in it
  // In place of being drawn, its alpha multiplies all that its container draws, which is composed as one
  // group.
  bool masksContainer = false;

  // Numeric properties go through virtual setters: game classes add their own, motions drive all of them.
  double x() const { return _x; }
  double y() const { return _y; }
  double scaleX() const { return _scaleX; }
  double scaleY() const { return _scaleY; }
  double rotation() const { return _rotation; }  // degrees, clockwise
  double alpha() const { return _colorTransform.alphaMultiplier; }
  virtual void setX(double x);
  virtual void setY(double y);
  virtual void setScaleX(double scale);
  virtual void setScaleY(double scale);
  virtual void setRotation(double degrees);
  virtual void setAlpha(double alpha);

  // Size in the parent's coordinates; setting it changes the scale (text fields: the box).
  double width() const;
  double height() const;
  virtual void setWidth(double width);
  virtual void setHeight(double height);

  // The whole transform into the parent. A skew, which no property expresses, is kept.
  Matrix transform() const;
  void setTransform(const Matrix& matrix);

  const ColorTransform& colorTransform() const { return _colorTransform; }
  void setColorTransform(const ColorTransform& transform);  // its alpha multiplier becomes `alpha`

  const Filters& filters() const { return _filters; }
  void setFilters(Filters filters) { _filters = std::move(filters); }

  // Shows only where the mask's drawing covers it; the mask keeps its own place and isn't drawn.
  std::shared_ptr<DisplayObject> mask() const { return _mask; }
  void setMask(std::shared_ptr<DisplayObject> mask);
  bool isMask() const { return _maskedNodes > 0; }
  // The mask's coordinates to this node's. A mask without a parent counts as lying beside the node.
  Matrix maskTransform() const;

  // A hint of the game: this node could be kept as a bitmap of that scale (0: not). It never shows.
  double cacheScale = 0;

  DisplayContainer* parent() const { return _parent; }
  // The display root when the node is on the display.
  DisplayContainer* root() const;
  Display* display() const;  // that shows the node, or none
  // Name of the authored symbol that this node was made from; empty for others.
  const std::string& symbolName() const { return _symbolName; }
  void setSymbolName(std::string symbol) { _symbolName = std::move(symbol); }

  // Own bounds without filters, in own coordinates.
  Rect localBounds() const { return contentBounds(); }
  // Bounds in another node's coordinates; none: in px of the display. Invisible descendants count.
  Rect boundsIn(const DisplayObject* space) const;
  // The smallest upright rectangle around the content after a transform of it.
  virtual Rect boundsUnder(const Matrix& matrix) const { return matrix.bounds(contentBounds()); }
  Matrix globalTransform() const;  // own coordinates to px of the display
  Point localToGlobal(Point local) const { return globalTransform().apply(local); }
  Point globalToLocal(Point global) const { return globalTransform().inverse().apply(global); }

  // The topmost node that takes the pointer at a point given in own coordinates.
  virtual DisplayObject* hit(Point local);
  // Does the point lie on the node's area for the pointer, whether or not it takes it?
  virtual bool covers(Point local) const { return contentBounds().contains(local.x, local.y); }
  // The same for a point of the parent; none when it misses, or the node is invisible or shrunk to nothing.
  std::optional<Point> reachedBy(Point inParent) const;

  // Typed text and editing keys, for nodes that take them. False: not taken.
  virtual bool takesText() const { return false; }
  virtual bool typeText(std::string_view /*text*/) { return false; }
  virtual bool typeKey(int /*keyCode*/) { return false; }

  // Draws content and children, without own transform, alpha and filters.
  virtual void drawContent(Canvas& canvas) = 0;
  // Adds all that `drawContent` depends on, children aside: the display draws its tree anew only when the
  // stamp has changed.
  virtual void addToStamp(Stamp& /*stamp*/) const {}

  // A copy of all that shows of the node now, to be drawn on any thread: what happens to the node later
  // doesn't reach it.
  std::shared_ptr<DisplayObject> still() const;

  // Stops this clip and everything nested in it, the looks of buttons included; others do nothing.
  virtual void stopAll() {}

  // SceneNode
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;
  bool onStage() const override { return root() != nullptr; }
  void removeFromParent() override;

  // An event that bubbles goes down from the topmost ancestor to this node and up again.
  void dispatchEvent(Event& event) override;

 protected:
  virtual Rect contentBounds() const = 0;
  // The copy without what every node has.
  virtual std::shared_ptr<DisplayObject> stillContent() const = 0;
  // Called for a whole subtree when it comes onto the display or leaves it.
  virtual void stageChanged(bool onStage);
  void listenerAdded(std::string_view type) override;

 private:
  friend class DisplayContainer;
  friend class Display;

  void tellStage(bool onStage);  // calls stageChanged, once per change
  void callAt(Event& event, bool capture);
  const DisplayObject* top() const;

  double _x = 0, _y = 0, _scaleX = 1, _scaleY = 1, _rotation = 0;
  double _skew = 0;  // degrees by which the y axis is turned further than the x axis
  ColorTransform _colorTransform;
  Filters _filters;
  std::shared_ptr<DisplayObject> _mask;
  int _maskedNodes = 0;  // that this one masks
  DisplayContainer* _parent = nullptr;
  Display* _display = nullptr;  // root only
  bool _toldOnStage = false;
  std::string _symbolName;
};
