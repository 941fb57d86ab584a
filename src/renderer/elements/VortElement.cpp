/*
 * Keeps what all elements of the tree share: transform, tints, the tie to a stage and the answers
 * to the pointer. Setters store plain values, and matrices are put together from them on request,
 * except that the sine and cosine of the rotation are worked out when it is set. The versions of
 * render(), hitTest() and usesAtlas() here draw nothing, hit nothing and use no atlas, so an
 * element with only these never reacts to the pointer.
 */
#include "renderer/elements/VortElement.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "platform/core/NumericProperties.h"
#include "platform/display/Input.h"
#include "renderer/QuadBatcher.h"
#include "renderer/elements/VortElementContainer.h"

namespace {

// Access by name goes through the ordinary setters, so their checks for finite numbers hold there
// too.
constexpr NumericProperty<VortElement> Properties[] = {
    {"x", &VortElement::x, &VortElement::setX},
    {"y", &VortElement::y, &VortElement::setY},
    {"alpha", &VortElement::alpha, &VortElement::setAlpha},
    {"scaleX", &VortElement::scaleX, &VortElement::setScaleX},
    {"scaleY", &VortElement::scaleY, &VortElement::setScaleY},
    {"rotation", &VortElement::rotation, &VortElement::setRotation},
    {"offsetX", &VortElement::offsetX, &VortElement::setOffsetX},
    {"offsetY", &VortElement::offsetY, &VortElement::setOffsetY},
    {"skewX", &VortElement::skewX, &VortElement::setSkewX},
    {"skewY", &VortElement::skewY, &VortElement::setSkewY},
};

std::array<float, 3> channels(std::uint32_t color) {
  const auto channel = [color](int shift) { return static_cast<float>((color >> shift) & 255) / 255; };
  return {channel(16), channel(8), channel(0)};
}

// Several times faster than the library's functions. By their series, which for an eighth of a turn is exact
// to 11 places: a thousandth of what a vertex can tell.
void sineAndCosine(double degrees, double& sine, double& cosine) {
  // Takes off the nearest quarter turns, so that the series only sees angles up to 45 degrees
  // either way. 135 degrees becomes 2 quarters and -45 degrees.
  const int quarters = static_cast<int>(degrees * (1. / 90) + std::copysign(0.5, degrees));
  const double x = (degrees - quarters * 90) * (M_PI / 180), xx = x * x;
  const double s =
      x +
      x * xx * (-1. / 6 + xx * (1. / 120 + xx * (-1. / 5040 + xx * (1. / 362880 - xx * (1. / 39916800)))));
  const double c =
      1 + xx * (-1. / 2 +
                xx * (1. / 24 +
                      xx * (-1. / 720 + xx * (1. / 40320 + xx * (-1. / 3628800 + xx * (1. / 479001600))))));
  // Odd quarters swap sine and cosine, and the second bit gives the sign, for negative turns too.
  // For 135 degrees the sine is -(-0.707) and the cosine -0.707. Whole quarter turns leave x at 0
  // and come out exact.
  const bool odd = quarters & 1;
  sine = (quarters & 2 ? -1 : 1) * (odd ? c : s);
  cosine = ((quarters + 1) & 2 ? -1 : 1) * (odd ? s : c);
}

// Called before anything is stored, so a refused value leaves the element as it was.
void requireFinite(double value, const char* message) {
  if (!std::isfinite(value)) throw std::invalid_argument(message);
}

}  // namespace

// Transform.

void VortElement::setX(double x) {
  _x = x;
}
void VortElement::setY(double y) {
  _y = y;
}
void VortElement::setOffsetX(double offset) {
  _offsetX = offset;
}
void VortElement::setOffsetY(double offset) {
  _offsetY = offset;
}
void VortElement::setSkewX(double radians) {
  _skewX = radians;
}
void VortElement::setSkewY(double radians) {
  _skewY = radians;
}

void VortElement::setScaleX(double scale) {
  requireFinite(scale, "Scale must be finite!");
  _scaleX = scale;
}

void VortElement::setScaleY(double scale) {
  requireFinite(scale, "Scale must be finite!");
  _scaleY = scale;
}

void VortElement::setRotation(double degrees) {
  // NaN equals nothing, so it gets past this line to the check below.
  if (degrees == _rotation) return;
  requireFinite(degrees, "Rotation must be finite!");
  if (std::abs(degrees) > 180) {
    // Brings the angle into -180 to 180: 270 becomes -90, and 540 becomes 180. This also keeps the
    // quarter count small enough for an int.
    const double wrapped = std::remainder(degrees, 360);
    degrees = std::abs(wrapped) == 180 ? std::copysign(180, degrees) : wrapped;  // half turns keep their sign
  }
  _rotation = degrees;
  sineAndCosine(degrees, _sine, _cosine);
}

// Scales first, then skews, then rotates; the position is not included. skewY tilts the x axis and
// skewX the y axis, so equal skews act as a rotation by that angle.
Matrix VortElement::skewed() const {
  return Matrix::scaling(_scaleX, _scaleY)
      .then({std::cos(_skewY), std::sin(_skewY), -std::sin(_skewX), std::cos(_skewX), 0, 0})
      .then({_cosine, _sine, -_sine, _cosine, 0, 0});
}

// Goes from the element outward, as each matrix maps into the coordinates of the next parent. The
// topmost element's own transform is included.
Matrix VortElement::globalTransform() const {
  Matrix global = localTransform();
  for (const VortElement* above = _parent; above; above = above->_parent) {
    global = global.then(above->localTransform());
  }
  return global;
}

void VortElement::snapToPixel() {
  if (!_stage || !_parent) return;
  // Rounding happens in global coordinates, where the pixels are, and the result goes back to the
  // parent's. Under a parent shifted by 10.25, x = 5 lies at 15.25, snaps to 15 and becomes 4.75.
  // A later move needs another call.
  const Point px = _parent->localToGlobal({_x, _y});
  const Point snapped = _parent->globalToLocal({std::round(px.x), std::round(px.y)});
  setX(snapped.x);
  setY(snapped.y);
}

// Colours.

void VortElement::setTintMult(std::uint32_t color) {
  _tintMult = channels(color);
}
void VortElement::setTintAdd(std::uint32_t color) {
  _tintAdd = channels(color);
}

// Offsets count to 255 outside but to 1 in the tints, hence the factor here and the division in
// setColorTransform(). An alpha offset is not kept.
ColorTransform VortElement::colorTransform() const {
  return {_tintMult[0],       _tintMult[1],       _tintMult[2],       alpha(),
          _tintAdd[0] * 255., _tintAdd[1] * 255., _tintAdd[2] * 255., 0};
}

void VortElement::setColorTransform(const ColorTransform& transform) {
  _tintMult = {static_cast<float>(transform.redMultiplier), static_cast<float>(transform.greenMultiplier),
               static_cast<float>(transform.blueMultiplier)};
  _tintAdd = {static_cast<float>(transform.redOffset / 255), static_cast<float>(transform.greenOffset / 255),
              static_cast<float>(transform.blueOffset / 255)};
  setAlpha(transform.alphaMultiplier);
}

// Colours are multiplied by the alpha in advance. The added tint fades along but has alpha 0, so
// it brightens without making the element more opaque.
Tints VortElement::fadedTints(double combinedAlpha) const {
  const auto a = static_cast<float>(combinedAlpha);
  return {{_tintMult[0] * a, _tintMult[1] * a, _tintMult[2] * a, a},
          {_tintAdd[0] * a, _tintAdd[1] * a, _tintAdd[2] * a, 0}};
}

// Life on a stage.

void VortElement::setStage(VortStage* stage) {
  const bool changed = stage != _stage;
  // detach() still sees the old stage and attach() already the new one. Setting the same stage
  // again repeats attach() but sends no event.
  if (_stage && changed) detach();
  _stage = stage;
  if (stage) attach();
  if (changed) dispatch(stage ? "addedToStage" : "removedFromStage");
}

void VortElement::removeFromParent() {
  if (_parent) _parent->removeChild(this);
}

void VortElement::render(const Matrix&, double) {}

bool VortElement::usesAtlas(const VortTextureAtlas&) const {
  return false;
}

// Pointer.

VortElement* VortElement::hitTest(double, double) {
  return nullptr;
}

bool VortElement::isHeardOnTap() const {
  constexpr const char* TapEvents[] = {"mouseDown", "mouseUp", "click"};
  // Listeners further up count as well. The loop ends at the topmost element without asking it, so
  // an element without a parent is not heard.
  for (const VortElement* heard = this; heard->_parent; heard = heard->_parent) {
    if (std::ranges::any_of(TapEvents, [&](const char* type) { return heard->hasEventListener(type); }))
      return true;
  }
  return false;
}

void VortElement::dispatchPointer(PointerEvent& event, double localX, double localY) {
  event.localX = localX;
  event.localY = localY;
  // Each element is a target of its own; no listener can keep the event from those above.
  event.target = nullptr;
  event.propagationStopped = event.immediatelyStopped = false;
  dispatchEvent(event);
}

VortElement* VortElement::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  if (!hitTest(localX, localY)) return nullptr;
  dispatchPointer(event, localX, localY);
  return this;
}

VortElement* VortElement::handleMouseOverEvent(PointerEvent& event, double localX, double localY) {
  // Answers only when the pointer enters; further moves inside return null. The flag is set before
  // the event goes out, so listeners already see the new state.
  if (isMouseOver || !hitTest(localX, localY)) return nullptr;
  isMouseOver = true;
  dispatchPointer(event, localX, localY);
  return this;
}

VortElement* VortElement::handleMouseOutEvent(PointerEvent& event, double localX, double localY) {
  // The counterpart: it needs an earlier entry and a point that no longer hits, and clears the
  // flag so that the next entry is reported again.
  if (!isMouseOver || hitTest(localX, localY)) return nullptr;
  isMouseOver = false;
  dispatchPointer(event, localX, localY);
  return this;
}

// Properties by name.

std::optional<double> VortElement::property(std::string_view key) const {
  return propertyOf<VortElement>(*this, Properties, key);
}

bool VortElement::setProperty(std::string_view key, double value) {
  return setPropertyOf<VortElement>(*this, Properties, key, value);
}
