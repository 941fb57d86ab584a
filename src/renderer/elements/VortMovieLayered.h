#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "renderer/elements/MovieLayer.h"
#include "renderer/elements/VortElementContainer.h"

class UpdateEvent;

// A keyframed animation out of an animation tool: layers of pictures and further movies that move, turn and
// fade. It plays for ever from the start on, while it is on the stage.
//
//   VortMovieLayered::init(libraryJson, sheet);   // once
//   const auto rider = VortMovieLayered::buildMovie("Skyball01");
//   rider->setDisplay("ball", 0, flame);
//
// Nested movies are moved on by the movie that shows them.
class VortMovieLayered : public VortElementContainer {
 public:
  // Adds a library to those known: MovieLibrary::add.
  static void init(const Json& library, const std::shared_ptr<VortTextureAtlas>& atlas = nullptr) {
    MovieLibrary::add(library, atlas);
  }
  static std::shared_ptr<VortMovieLayered> buildMovie(std::string_view name);  // none: not known
  // An element that shows nothing for an unknown or empty symbol.
  static std::shared_ptr<VortElement> buildDisplayForSymbol(std::string_view symbol);

  explicit VortMovieLayered(const std::shared_ptr<const MovieData>& data);

  int frame() const { return _frame; }
  int numFrames() const { return _numFrames; }
  bool isPlaying() const { return _state == State::Playing; }

  // All answer the movie itself.
  VortMovieLayered& loop();             // for ever
  VortMovieLayered& playOnce();         // to the last frame
  VortMovieLayered& playTo(int frame);  // and stop there, through the end if need be
  VortMovieLayered& play();
  VortMovieLayered& goTo(int frame);  // plays on from there. Throws std::out_of_range
  VortMovieLayered& stopAt(int frame);
  VortMovieLayered& stop();
  VortMovieLayered& playChildrenOnly();  // stands still; the movies in it go on

  void onFrameUpdate(UpdateEvent& event);
  void advanceTime(double seconds);
  // The next advance does nothing.
  void setSkipAdvanceTime(bool skip) { _skipAdvanceTime = skip; }

  // Shows another element in place of the one that a keyframe of a layer shows, from the next frame on, in
  // every keyframe that showed it. No such layer or keyframe: nothing.
  void setDisplay(std::string_view layerName, int keyframe, const std::shared_ptr<VortElement>& display);

 protected:
  void attach() override;
  void detach() override;

 private:
  enum class State { Stopped, PlayingChildrenOnly, Playing };
  static constexpr int NoFrame = -1;

  void advanceFrame(double seconds);
  void showFrame(int frame, bool looped);
  bool shows(const VortElement& element) const;  // as a layer's element

  std::vector<MovieLayer> _layers;
  int _frameRate;
  int _numFrames = 1;
  int _frame = NoFrame;
  int _stopFrame = NoFrame;
  State _state = State::Playing;
  double _playTime = 0;  // seconds into the movie
  bool _skipAdvanceTime = false;
};
