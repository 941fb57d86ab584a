/*
 * Plays one layer by choosing the element of the current keyframe and setting its properties for
 * the frame asked for. The constructor adds the elements to the movie, hidden but for the first;
 * drawFrame() then moves _keyframe forward, lets show() change the element if needed and place()
 * position it. _keyframe never goes back by itself, so restart() has to come before an earlier
 * frame is drawn. _needsUpdate records that _current may no longer match the keyframe.
 */
#include "renderer/elements/MovieLayer.h"

#include <algorithm>
#include <utility>

#include "renderer/elements/VortMovieLayered.h"

namespace {

// What is tweened.
constexpr std::pair<double MovieKeyframe::*, void (VortElement::*)(double)> KeyedProperties[] = {
    {&MovieKeyframe::x, &VortElement::setX},           {&MovieKeyframe::y, &VortElement::setY},
    {&MovieKeyframe::scaleX, &VortElement::setScaleX}, {&MovieKeyframe::scaleY, &VortElement::setScaleY},
    {&MovieKeyframe::skewX, &VortElement::setSkewX},   {&MovieKeyframe::skewY, &VortElement::setSkewY},
    {&MovieKeyframe::alpha, &VortElement::setAlpha},
};

// Blends a straight line with a parabola, by the size of ease. Negative values start fast,
// positive ones slowly: halfway, -1 gives 0.75, 1 gives 0.25 and 0.5 gives 0.375. The ends 0 and 1
// stay put.
double eased(double t, double ease) {
  if (ease == 0) return t;
  const double curve = ease < 0 ? 1 - (1 - t) * (1 - t) : t * t;
  const double share = std::abs(ease);
  return share * curve + (1 - share) * t;
}

}  // namespace

MovieLayer::MovieLayer(VortMovieLayered& movie, std::shared_ptr<const MovieData> data,
                       const MovieData::Layer& layer)
    : _movie(movie), _data(std::move(data)), _layer(&layer) {
  const auto& keyframes = layer.keyframes;
  const bool empty =
      std::all_of(keyframes.begin(), keyframes.end(), [](const auto& k) { return k.symbol.empty(); });
  if (empty) return;
  for (std::size_t i = 0; i < keyframes.size(); ++i) {
    // Only direct neighbours share: the symbols A, A, B, A make three elements.
    const bool shared = i > 0 && keyframes[i].symbol == keyframes[i - 1].symbol;
    _displays.push_back(shared
                            ? _displays.back()
                            : movie.addChild(VortMovieLayered::buildDisplayForSymbol(keyframes[i].symbol)));
    _displays.back()->visible = false;
  }
  _current = _displays.front();
  _current->visible = true;
  _current->name = name();
}

void MovieLayer::restart() {
  _keyframe = 0;
  _needsUpdate = true;
}

void MovieLayer::drawFrame(int frame) {
  if (_displays.empty()) return;
  const auto& keyframes = _layer->keyframes;
  // Past its end the layer hides, though the movie may run on. The element stays current, and
  // place() shows it again after a restart.
  if (frame >= numFrames()) {
    _current->visible = false;
    _keyframe = keyframes.size() - 1;
    _needsUpdate = true;
    return;
  }
  // A jump ahead may pass several keyframes in one call.
  while (_keyframe + 1 < keyframes.size() && keyframes[_keyframe + 1].index <= frame) {
    ++_keyframe;
    _needsUpdate = true;
  }
  // Comparing the elements keeps a nested movie running when the next keyframe shares it; show()
  // would send it back to its start.
  if (std::exchange(_needsUpdate, false) && _displays[_keyframe] != _current) show(_displays[_keyframe]);
  place(frame);
}

void MovieLayer::show(const Element& display) {
  // The name moves along, so that only the current element bears the layer's name.
  _current->name.clear();
  _current->visible = false;
  _current = display;
  _current->name = name();
  if (const auto nested = dynamic_cast<VortMovieLayered*>(display.get())) {
    nested->goTo(0);
    nested->setSkipAdvanceTime(true);
  }
}

void MovieLayer::place(int frame) const {
  const MovieKeyframe& from = _layer->keyframes[_keyframe];
  const bool last = _keyframe + 1 == _layer->keyframes.size();
  // A held keyframe is its own target, which avoids reading past the last one and dividing by a
  // duration of 0. Otherwise, with index 10 and duration 5, frame 12 gives t = 0.4 before easing.
  const bool held = last || frame <= from.index || !from.tweened || from.duration <= 0;
  const MovieKeyframe& to = held ? from : _layer->keyframes[_keyframe + 1];
  const double t = held ? 0 : eased(static_cast<double>(frame - from.index) / from.duration, from.ease);
  for (const auto& [value, set] : KeyedProperties)
    (*_current.*set)(from.*value + (to.*value - from.*value) * t);
  _current->setOffsetX(from.pivotX);
  _current->setOffsetY(from.pivotY);
  _current->visible = true;
}

void MovieLayer::advanceNested(double seconds) {
  if (const auto nested = dynamic_cast<VortMovieLayered*>(_current.get())) nested->advanceTime(seconds);
}

bool MovieLayer::holds(const VortElement& element) const {
  return std::any_of(_displays.begin(), _displays.end(), [&](const auto& d) { return d.get() == &element; });
}

void MovieLayer::setDisplay(int keyframe, const Element& display) {
  // This also turns away layers without symbols, whose list is empty.
  if (keyframe < 0 || keyframe >= static_cast<int>(_displays.size())) return;
  // A copy, because replace() overwrites the entry it came from. Every keyframe that used the old
  // element gets the new one.
  const Element old = _displays[static_cast<std::size_t>(keyframe)];
  if (old == display) return;
  std::replace(_displays.begin(), _displays.end(), old, display);
  display->visible = false;
  _needsUpdate = true;
  // The new element takes over the old one's depth. If the old one was current, _current holds on
  // to it until the next drawFrame() changes over.
  const int place = _movie.getChildIndex(old.get());
  if (place < 0) return;
  _movie.removeChild(old);
  _movie.addChildAt(display, std::min(place, _movie.numChildren()));
}
