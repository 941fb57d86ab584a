/*
 * Stores a node's place as position, scales, rotation and skew, and works out the matrix anew
 * whenever it is needed, so there is no cached matrix to refresh. Bounds, pointer tests and masks
 * combine these matrices along the `_parent` pointers. The same walk upward finds the display,
 * which only the topmost node knows, and lays down the way of a bubbling event. `tellStage`
 * compares the present state with the last one told, so that the container may call it after any
 * change.
 */
#include "platform/display/DisplayObject.h"

#include <cmath>

#include "platform/core/NumericProperties.h"
#include "platform/display/Display.h"
#include "platform/display/DisplayContainer.h"
#include "platform/display/FrameEvents.h"
#include "platform/display/Input.h"

namespace {

constexpr double DegreesPerRadian = 180 / M_PI;
constexpr double SmallestSkewDegrees = 1e-9;  // below: rounding of a transform without skew

// The setters are virtual, and a call through a member pointer still reaches the override, so a
// property set by its key behaves like a direct call.
constexpr NumericProperty<DisplayObject> Properties[] = {
    {"x", &DisplayObject::x, &DisplayObject::setX},
    {"y", &DisplayObject::y, &DisplayObject::setY},
    {"scaleX", &DisplayObject::scaleX, &DisplayObject::setScaleX},
    {"scaleY", &DisplayObject::scaleY, &DisplayObject::setScaleY},
    {"rotation", &DisplayObject::rotation, &DisplayObject::setRotation},
    {"alpha", &DisplayObject::alpha, &DisplayObject::setAlpha},
    {"width", &DisplayObject::width, &DisplayObject::setWidth},
    {"height", &DisplayObject::height, &DisplayObject::setHeight},
};

// The scale of the leading axis that makes a turned box `size` long, `other` being what the second axis adds.
// Keeps the direction of the old scale.
double scaleFor(double size, double other, double boxSide, double cosine, double oldScale) {
  // Example: a box of 100 by 50 turned by 30 degrees at scale 1 gets 25 of its width from the
  // second axis, so width 200 needs (200 - 25) / (100 * 0.866), about 2.02. If the second axis
  // alone is too long, the scale becomes 0. Callers pass the larger of cosine and sine, at least
  // about 0.71 in size, so the division by it holds.
  const double scale = std::max(0.0, size - other) / (boxSide * std::abs(cosine));
  return oldScale < 0 ? -scale : scale;
}

}  // namespace

DisplayObject::~DisplayObject() {
  // The mask may live on elsewhere; once no node uses it any more, it is drawn and takes the
  // pointer like others.
  if (_mask) --_mask->_maskedNodes;
}

void DisplayObject::setX(double x) {
  _x = x;
}
void DisplayObject::setY(double y) {
  _y = y;
}
void DisplayObject::setScaleX(double scale) {
  _scaleX = scale;
}
void DisplayObject::setScaleY(double scale) {
  _scaleY = scale;
}
void DisplayObject::setRotation(double degrees) {
  _rotation = degrees;
}
void DisplayObject::setAlpha(double alpha) {
  _colorTransform.alphaMultiplier = alpha;
}

double DisplayObject::width() const {
  return boundsUnder(transform()).width;
}
double DisplayObject::height() const {
  return boundsUnder(transform()).height;
}

// A node turned by more than 45 degrees has its height across: there the other scale decides.
void DisplayObject::setWidth(double width) {
  const Rect box = contentBounds();
  // No scale can give an empty box a size, so the old scale stays.
  if (box.empty()) return;
  const Matrix m = transform();
  const double cosine = std::cos(_rotation / DegreesPerRadian), sine = std::sin(_rotation / DegreesPerRadian);
  if (std::abs(cosine) >= std::abs(sine)) {
    setScaleX(scaleFor(width, std::abs(m.c) * box.height, box.width, cosine, _scaleX));
  } else {
    // A box of 100 by 50 turned by 90 degrees has its 50 across: width 100 then sets `scaleY` to
    // 2.
    setScaleY(scaleFor(width, std::abs(m.a) * box.width, box.height, sine, _scaleY));
  }
}

void DisplayObject::setHeight(double height) {
  const Rect box = contentBounds();
  if (box.empty()) return;
  const Matrix m = transform();
  const double cosine = std::cos(_rotation / DegreesPerRadian), sine = std::sin(_rotation / DegreesPerRadian);
  if (std::abs(cosine) >= std::abs(sine)) {
    setScaleY(scaleFor(height, std::abs(m.b) * box.width, box.height, cosine, _scaleY));
  } else {
    setScaleX(scaleFor(height, std::abs(m.d) * box.height, box.width, sine, _scaleX));
  }
}

Matrix DisplayObject::transform() const {
  // Spares the trigonometry in the common case and keeps the zeros exact.
  if (_rotation == 0 && _skew == 0) return {_scaleX, 0, 0, _scaleY, _x, _y};
  // The first two matrix values are the image of the x axis, the next two that of the y axis,
  // which the skew turns further.
  const double xAxis = _rotation / DegreesPerRadian, yAxis = (_rotation + _skew) / DegreesPerRadian;
  return {_scaleX * std::cos(xAxis),
          _scaleX * std::sin(xAxis),
          -_scaleY * std::sin(yAxis),
          _scaleY * std::cos(yAxis),
          _x,
          _y};
}

void DisplayObject::setTransform(const Matrix& matrix) {
  _x = matrix.tx;
  _y = matrix.ty;
  // Fields are written directly, so overridden setters don't run. Lengths carry no sign; a
  // mirroring is recovered from the determinant below.
  _scaleX = std::hypot(matrix.a, matrix.b);
  _scaleY = std::hypot(matrix.c, matrix.d);
  double xAxis = std::atan2(matrix.b, matrix.a) * DegreesPerRadian;
  double yAxis = std::atan2(-matrix.c, matrix.d) * DegreesPerRadian;
  // An axis of length 0 has no direction. It borrows the other's, so that no false skew appears.
  if (_scaleX == 0) xAxis = yAxis;
  if (_scaleY == 0) yAxis = xAxis;

  // Mirrored: turn round the axis that leaves the smaller rotation.
  if (matrix.determinant() < 0) {
    // {-1, 0, 0, 1} has its x axis at 180 degrees: `scaleX` becomes -1 and the angle 360, which
    // ends as rotation 0. {1, 0, 0, -1} keeps rotation 0 and gets `scaleY` -1.
    const bool mirrorX = std::abs(xAxis) > 90;
    (mirrorX ? _scaleX : _scaleY) *= -1;
    (mirrorX ? xAxis : yAxis) += 180;
  }
  // Brings angles into -180 to 180: 270 becomes -90.
  _rotation = std::remainder(xAxis, 360);
  _skew = std::remainder(yAxis - xAxis, 360);
  if (std::abs(_skew) < SmallestSkewDegrees) _skew = 0;
}

void DisplayObject::setColorTransform(const ColorTransform& transform) {
  _colorTransform = transform;
  // Goes through the virtual setter so that overrides learn of the new alpha.
  setAlpha(transform.alphaMultiplier);
}

void DisplayObject::setMask(std::shared_ptr<DisplayObject> mask) {
  // A node that masked itself would own itself and never be freed; asking for it removes the mask
  // instead.
  if (mask.get() == this) mask = nullptr;
  // A count, since several nodes may share one mask. Setting the same mask again leaves it
  // unchanged.
  if (mask) ++mask->_maskedNodes;
  if (_mask) --_mask->_maskedNodes;
  _mask = std::move(mask);
}

Matrix DisplayObject::maskTransform() const {
  // Needs a mask to be set. Without a parent, the mask's transform is read in the node's parent: a
  // mask at x 30 and a node at x 10 put the mask at 20 in the node.
  if (!_mask->_parent) return _mask->transform().then(transform().inverse());
  return _mask->globalTransform().then(globalTransform().inverse());
}

std::shared_ptr<DisplayObject> DisplayObject::still() const {
  auto copy = stillContent();
  copy->_x = _x;
  copy->_y = _y;
  copy->_scaleX = _scaleX;
  copy->_scaleY = _scaleY;
  copy->_rotation = _rotation;
  copy->_skew = _skew;
  copy->_colorTransform = _colorTransform;
  copy->_filters = _filters;
  copy->masksContainer = masksContainer;
  if (!_mask) return copy;
  auto mask = _mask->still();
  // The mask is expressed in the coordinates of the copy's parent, which is how `maskTransform`
  // reads a mask without one. With the 20 from there and the node at 10, it lies at 30 again.
  mask->setTransform(maskTransform().then(transform()));  // it has no parent there
  copy->setMask(std::move(mask));
  return copy;
}

const DisplayObject* DisplayObject::top() const {
  const DisplayObject* node = this;
  while (node->_parent) node = node->_parent;
  return node;
}

DisplayContainer* DisplayObject::root() const {
  Display* const shownBy = display();
  return shownBy ? shownBy->root().get() : nullptr;
}

Display* DisplayObject::display() const {
  return top()->_display;
}

Rect DisplayObject::boundsIn(const DisplayObject* space) const {
  // The direct way needs no inverse, so it also works when an ancestor is shrunk to nothing.
  if (space == _parent && space) return boundsUnder(transform());
  const Matrix global = globalTransform();
  return boundsUnder(space ? global.then(space->globalTransform().inverse()) : global);
}

Matrix DisplayObject::globalTransform() const {
  Matrix matrix = transform();
  // The order matters: the node's own transform applies first, then each parent's outward.
  for (const DisplayObject* node = _parent; node; node = node->_parent)
    matrix = matrix.then(node->transform());
  return matrix;
}

std::optional<Point> DisplayObject::reachedBy(Point inParent) const {
  if (!visible || isMask() || masksContainer) return std::nullopt;
  const Matrix matrix = transform();
  // Such a matrix has no inverse, so this must come before the next line.
  if (matrix.determinant() == 0) return std::nullopt;
  const Point local = matrix.inverse().apply(inParent);
  // Asks `covers` directly, because `reachedBy` refuses every mask.
  if (_mask && !_mask->covers(maskTransform().inverse().apply(local))) return std::nullopt;
  return local;
}

DisplayObject* DisplayObject::hit(Point local) {
  return mouseEnabled && covers(local) ? this : nullptr;
}

std::optional<double> DisplayObject::property(std::string_view key) const {
  return propertyOf<DisplayObject>(*this, Properties, key);
}

bool DisplayObject::setProperty(std::string_view key, double value) {
  return setPropertyOf<DisplayObject>(*this, Properties, key, value);
}

void DisplayObject::removeFromParent() {
  // If the parent held the last reference, the node is gone when this returns. Whoever goes on
  // using it must hold it.
  if (_parent) _parent->removeChild(this);
}

void DisplayObject::tellStage(bool onStage) {
  if (_toldOnStage == onStage) return;
  // Stored before the listeners run: if one takes the node off again, the nested call sees a
  // change and "removedFromStage" follows.
  _toldOnStage = onStage;
  stageChanged(onStage);
}

void DisplayObject::stageChanged(bool onStage) {
  dispatch(onStage ? "addedToStage" : "removedFromStage");
}

void DisplayObject::listenerAdded(std::string_view type) {
  FrameEvents::listens(*this, type);
}

void DisplayObject::callAt(Event& event, bool capture) {
  if (auto* pointer = dynamic_cast<PointerEvent*>(&event)) {
    // Worked out anew for each node on the way: with stageX 130, a node at x 100 in an unmoved
    // root gets localX 30, the root 130.
    const Point local = globalToLocal({pointer->stageX, pointer->stageY});
    pointer->localX = local.x;
    pointer->localY = local.y;
  }
  callListeners(event, capture);
}

void DisplayObject::dispatchEvent(Event& event) {
  if (!event.target) event.target = this;
  if (!event.bubbles) return callAt(event, false);

  // The way is fixed now and its nodes stay alive: listeners may take any of them off the tree.
  struct Step {
    DisplayObject* node;
    std::shared_ptr<Object> held;
  };
  // Runs from this node to the topmost. `weak_from_this` gives an empty pointer for a node that no
  // shared pointer owns, where `shared_from_this` would throw.
  std::vector<Step> way;
  for (DisplayObject* node = this; node; node = node->_parent)
    way.push_back({node, node->weak_from_this().lock()});

  for (auto step = way.rbegin(); step != way.rend(); ++step) {
    step->node->callAt(event, true);
    // Stopped at an ancestor, the event never reaches this node. Stopped here on the way down, it
    // still gets to this node's ordinary listeners, the first step of the way up, and ends there.
    if (event.propagationStopped && step->node != this) return;
  }
  for (const Step& step : way) {
    step.node->callAt(event, false);
    if (event.propagationStopped) return;
  }
}
