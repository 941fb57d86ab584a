#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Geometry.h"
#include "platform/core/SceneNode.h"

class PointerEvent;
struct Tints;
class VortElementContainer;
class VortStage;
class VortTextureAtlas;

// A node of the GPU scene: place, opacity, tints and pointer input. It draws nothing itself; images,
// rectangles, movies, emitters and containers derive from it. Make elements with make<T>(...).
//
// Lengths are layout units. A container owns its children; a child points back plainly. An element holds
// objects of the GPU only while it is attached to a stage.
//
// Events, heard by the element's own listeners: "addedToStage", "removedFromStage"; "mouseDown", "mouseUp"
// and "click" as PointerEvents, on the element that was hit and then on every container above it; "mouseOver"
// and "mouseOut" when the stage tracks the pointer.
class VortElement : public SceneNode {
 public:
  ~VortElement() override = default;

  std::string name;
  bool visible = true;      // invisible: neither drawn nor tapped, with everything below
  bool interactive = true;  // taps reach it and what is below
  // Made from authored art. Its pictures take the taps that somebody listens for, on them or on what they are
  // part of, and let all others through.
  bool isAuthored = false;

  // The point (offsetX, offsetY) of the element lands on (x, y) of its parent; scale, skew and rotation act
  // about it, in this order.
  double x() const { return _x; }
  double y() const { return _y; }
  double offsetX() const { return _offsetX; }
  double offsetY() const { return _offsetY; }
  virtual double scaleX() const { return _scaleX; }
  virtual double scaleY() const { return _scaleY; }
  double skewX() const { return _skewX; }  // radians
  double skewY() const { return _skewY; }
  virtual double rotation() const { return _rotation; }  // degrees clockwise, -180 to 180
  double alpha() const { return _alpha; }                // multiplied down the tree, unlike tints

  virtual void setX(double x);
  virtual void setY(double y);
  virtual void setOffsetX(double offset);
  virtual void setOffsetY(double offset);
  // Throws std::invalid_argument for a scale or rotation that is not finite.
  virtual void setScaleX(double scale);
  virtual void setScaleY(double scale);
  virtual void setRotation(double degrees);
  virtual void setSkewX(double radians);
  virtual void setSkewY(double radians);
  virtual void setAlpha(double alpha) { _alpha = alpha; }

  // Tints of this element alone, 0xRRGGBB: colour * tintMult + tintAdd.
  virtual void setTintMult(std::uint32_t color);
  virtual void setTintAdd(std::uint32_t color);
  bool hasTintMult() const { return _tintMult != std::array<float, 3>{1, 1, 1}; }
  bool hasTintAdd() const { return _tintAdd != std::array<float, 3>{}; }
  // Both tints and `alpha` as one record; its alpha offset is ignored.
  ColorTransform colorTransform() const;
  virtual void setColorTransform(const ColorTransform& transform);

  VortStage* stage() const { return _stage; }
  VortElementContainer* parent() const { return _parent; }

  // Into the parent's coordinates.
  Matrix localTransform() const {
    Matrix m = _skewX == 0 && _skewY == 0
                   ? Matrix{_cosine * _scaleX, _sine * _scaleX, -_sine * _scaleY, _cosine * _scaleY}
                   : skewed();
    m.tx = _x - m.a * _offsetX - m.c * _offsetY;
    m.ty = _y - m.b * _offsetX - m.d * _offsetY;
    return m;
  }
  // Global coordinates are display pixels once the element is on a stage.
  Matrix globalTransform() const;
  Point localToGlobal(Point local) const { return globalTransform().apply(local); }
  Point globalToLocal(Point global) const { return globalTransform().inverse().apply(global); }
  // Moves the element onto whole display pixels.
  void snapToPixel();

  // False while a scale factor is 0: neither drawn nor tapped.
  bool canRender() const { return _scaleX != 0 && _scaleY != 0; }

  // Draws. toClip carries the parent's coordinates to clip space; parentAlpha is that of all ancestors.
  virtual void render(const Matrix& toClip, double parentAlpha);

  // The element hit at a local point, or none. An element of this class is never hit.
  virtual VortElement* hitTest(double localX, double localY);
  // Tells the listeners of a pointer event if it hits, and answers this element then.
  virtual VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY);
  // Only while the stage tracks the pointer.
  virtual VortElement* handleMouseOverEvent(PointerEvent& event, double localX, double localY);
  virtual VortElement* handleMouseOutEvent(PointerEvent& event, double localX, double localY);

  // Does it not show yet, since a picture that it has come with is still being drawn?
  bool awaitsDrawing() const { return _joinedAt != Shown && isBeingDrawn(_joinedAt); }
  // Is a picture of the element, or of anything below it, being drawn since that frame or longer?
  virtual bool isBeingDrawn(int /*sinceFrame*/) const { return false; }
  virtual void finishDrawing() {}  // of all these pictures, now

  // Does the element, or anything below it, draw from this sheet?
  virtual bool usesAtlas(const VortTextureAtlas& atlas) const;

  // SceneNode
  std::optional<double> property(std::string_view name) const override;
  bool setProperty(std::string_view name, double value) override;
  bool onStage() const override { return _stage != nullptr; }
  void removeFromParent() override;

 protected:
  // The element joins a stage: get what drawing and moving need. May run again on the same stage.
  virtual void attach() {}
  // The element leaves its stage.
  virtual void detach() {}
  // Attaches or detaches the element and everything below it.
  virtual void setStage(VortStage* stage);

  bool isHeardOnTap() const;  // it, or a container above it; the stage doesn't count

  // Tells this element's own listeners, with the point in its coordinates.
  void dispatchPointer(PointerEvent& event, double localX, double localY);

  // The tints as the GPU takes them, multiplied by the combined alpha.
  Tints fadedTints(double combinedAlpha) const;

  bool isMouseOver = false;

 private:
  friend class VortElementContainer;
  friend class VortStage;

  Matrix skewed() const;  // scale, skew and rotation

  // Thousands of pictures come from memory in each frame: what all of them need to be drawn lies together,
  // from here on into the fields of the derived class.
  double _x = 0, _y = 0, _offsetX = 0, _offsetY = 0, _scaleX = 1, _scaleY = 1, _skewX = 0, _skewY = 0;
  double _rotation = 0, _sine = 0, _cosine = 1;
  double _alpha = 1;
  std::array<float, 3> _tintMult{1, 1, 1}, _tintAdd{};
  VortStage* _stage = nullptr;
  VortElementContainer* _parent = nullptr;
  static constexpr int Shown = -1;
  int _joinedAt = Shown;  // in that frame, and has not been shown since
};
