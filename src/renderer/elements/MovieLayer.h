#pragma once

#include <memory>
#include <vector>

#include "renderer/MovieLibrary.h"

class VortElement;
class VortMovieLayered;

// One layer of a layered movie: moves and changes the elements that stand for its keyframes. Neighbouring
// keyframes of one symbol share their element.
class MovieLayer {
 public:
  using Element = std::shared_ptr<VortElement>;

  MovieLayer(VortMovieLayered& movie, std::shared_ptr<const MovieData> data, const MovieData::Layer& layer);

  const std::string& name() const { return _layer->name; }
  int numFrames() const { return _layer->keyframes.back().index + _layer->keyframes.back().duration; }

  void drawFrame(int frame);
  void restart();  // after a jump back
  void advanceNested(double seconds);

  bool holds(const VortElement& element) const;
  void setDisplay(int keyframe, const Element& display);

 private:
  void show(const Element& display);
  void place(int frame) const;

  VortMovieLayered& _movie;
  std::shared_ptr<const MovieData> _data;  // keeps the layer
  const MovieData::Layer* _layer;
  std::vector<Element> _displays;  // one for each keyframe; none for a layer without symbols
  Element _current;
  std::size_t _keyframe = 0;
  bool _needsUpdate = false;
};
