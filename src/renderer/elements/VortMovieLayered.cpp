/*
 * Plays a movie made of layers, each of which shows its own keyframes and may hold further movies.
 * The constructor builds the layers from the data and shows frame 0. On a stage, onFrameUpdate()
 * feeds advanceTime(), which moves the movie's own frame and then passes the time to the nested
 * ones. A movie shown by the layer of another gets its time from there and doesn't listen itself.
 */
#include "renderer/elements/VortMovieLayered.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>
#include <utility>

#include "framework/TimeMan.h"
#include "platform/core/DebugOutput.h"
#include "renderer/elements/VortImage.h"

namespace {

// The movies whose elements are being made: none of them may hold itself.
class Making {
 public:
  explicit Making(const MovieData* movie) { movies.push_back(movie); }
  ~Making() { movies.pop_back(); }
  // A copy would take a second entry off the list at its end.
  Making(const Making&) = delete;
  Making& operator=(const Making&) = delete;

  static bool underWay(const MovieData* movie) {
    return std::find(movies.begin(), movies.end(), movie) != movies.end();
  }

 private:
  // One list for the whole program and without a lock, so movies have to be made on one thread.
  static inline std::vector<const MovieData*> movies;
};

}  // namespace

// Making.

std::shared_ptr<VortMovieLayered> VortMovieLayered::buildMovie(std::string_view name) {
  const MovieLibrary::Symbol* const symbol = MovieLibrary::find(name);
  return symbol && symbol->movie ? make<VortMovieLayered>(symbol->movie) : nullptr;
}

// Never returns null: an unknown name or a movie within itself gives an empty element. If A holds
// B and B holds A, the inner A is still under way and is left empty.
std::shared_ptr<VortElement> VortMovieLayered::buildDisplayForSymbol(std::string_view name) {
  if (name.empty()) return make<VortElement>();
  const MovieLibrary::Symbol* const symbol = MovieLibrary::find(name);
  if (!symbol) {
    debugOutput("Symbol not found! " + std::string(name));
  } else if (symbol->picture) {
    return make<VortImage>(symbol->picture);
  } else if (Making::underWay(symbol->movie.get())) {
    debugOutput("Movie contains itself: " + std::string(name));
  } else {
    return make<VortMovieLayered>(symbol->movie);
  }
  return make<VortElement>();
}

VortMovieLayered::VortMovieLayered(const std::shared_ptr<const MovieData>& data)
    : _frameRate(data->frameRate) {
  // Must stand before the layers are made, and leaves the list when the constructor ends, also by
  // an exception.
  const Making making(data.get());
  name = data->id;
  for (const MovieData::Layer& layer : data->layers) {
    _layers.emplace_back(*this, data, layer);
    _numFrames = std::max(_numFrames, _layers.back().numFrames());
  }
  goTo(0);
}

void VortMovieLayered::setDisplay(std::string_view layerName, int keyframe,
                                  const std::shared_ptr<VortElement>& display) {
  // The first layer of that name is taken; an unknown name changes nothing.
  const auto layer =
      std::find_if(_layers.begin(), _layers.end(), [&](const auto& l) { return l.name() == layerName; });
  if (layer != _layers.end()) layer->setDisplay(keyframe, display);
}

// Play.

VortMovieLayered& VortMovieLayered::loop() {
  _stopFrame = NoFrame;
  _state = State::Playing;
  return *this;
}

VortMovieLayered& VortMovieLayered::playOnce() {
  return playTo(_numFrames - 1);
}

VortMovieLayered& VortMovieLayered::playTo(int frame) {
  // The stop frame has to be set first, because play() compares it with the current frame and
  // stays stopped when already there.
  return stopAt(frame).play();
}

VortMovieLayered& VortMovieLayered::play() {
  _state = _frame == _stopFrame ? State::Stopped : State::Playing;
  return *this;
}

VortMovieLayered& VortMovieLayered::goTo(int frame) {
  if (frame < 0 || frame >= _numFrames) {
    throw std::out_of_range("Invalid frame [frame=" + std::to_string(frame) + " validRange=0-" +
                            std::to_string(_numFrames - 1) + "]");
  }
  showFrame(frame, frame < _frame);
  // Puts the clock at the start of the frame: frame 12 at 24 a second is 0.5 seconds. Whether the
  // movie plays is left as it was.
  _playTime = _frameRate > 0 ? static_cast<double>(frame) / _frameRate : 0;
  return *this;
}

VortMovieLayered& VortMovieLayered::stopAt(int frame) {
  _stopFrame = frame;
  return *this;
}

VortMovieLayered& VortMovieLayered::stop() {
  _state = State::Stopped;
  return *this;
}

VortMovieLayered& VortMovieLayered::playChildrenOnly() {
  _state = State::PlayingChildrenOnly;
  return *this;
}

void VortMovieLayered::advanceTime(double seconds) {
  // The flag is taken back even when the movie is stopped, so it skips just one call.
  if (std::exchange(_skipAdvanceTime, false) || _state == State::Stopped) return;
  if (_state == State::Playing && _numFrames > 1) advanceFrame(seconds);
  for (MovieLayer& layer : _layers) layer.advanceNested(seconds);
}

void VortMovieLayered::advanceFrame(double seconds) {
  const double duration = static_cast<double>(_numFrames) / _frameRate;
  _playTime += seconds;
  // Counted before the time wraps, so that a stop frame passed on the way is noticed. With 10
  // frames at 10 a second, frame 8 at 0.8 seconds plus 0.35 gives 11 - 8 = 3 moved, and the
  // wrapped time of 0.15 gives frame 1.
  const int moved = static_cast<int>(_playTime * _frameRate) - _frame;
  if (_playTime >= duration) _playTime = std::fmod(_playTime, duration);
  // The limit catches a product that rounds up to the number of frames.
  int frame = std::min(static_cast<int>(_playTime * _frameRate), _numFrames - 1);

  if (_stopFrame != NoFrame) {
    // Steps to the stop frame, round the end if it lies behind: from 8 to 0 of 10 frames it is 2.
    // Having moved 3, the movie stops on 0 instead of showing 1.
    const int toGo = _frame <= _stopFrame ? _stopFrame - _frame : _numFrames - _frame + _stopFrame;
    if (moved >= toGo) {
      _state = State::Stopped;
      frame = _stopFrame;
    }
  }
  // A step of a whole round or more counts as looped even if the frame is higher than before.
  showFrame(frame, seconds >= duration || frame < _frame);
}

void VortMovieLayered::showFrame(int frame, bool looped) {
  if (frame == _frame) return;
  for (MovieLayer& layer : _layers) {
    if (looped) layer.restart();
    layer.drawFrame(frame);
  }
  _frame = frame;
}

// Life on a stage.

void VortMovieLayered::attach() {
  const auto above = dynamic_cast<const VortMovieLayered*>(parent());
  // Listening as well would advance a nested movie twice per frame.
  if (above && above->shows(*this)) return;
  TimeMan::frameListen(bind(&VortMovieLayered::onFrameUpdate));
}

void VortMovieLayered::detach() {
  TimeMan::stopFrameListen(bind(&VortMovieLayered::onFrameUpdate));
}

void VortMovieLayered::onFrameUpdate(UpdateEvent& event) {
  advanceTime(event.UpdateIdealDelta);
}

bool VortMovieLayered::shows(const VortElement& element) const {
  return std::any_of(_layers.begin(), _layers.end(), [&](const auto& layer) { return layer.holds(element); });
}
