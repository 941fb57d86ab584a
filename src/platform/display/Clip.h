#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/display/DisplayContainer.h"

// An instance of authored art: named pieces, frames counted from 1, labels. A frame change is complete when
// the call returns: the pieces of the new frame exist and can be measured, filled and drawn. A piece present
// on both frames is one object and keeps what code changed on it.
// Playing clips run in real time at 30 frames a second, also while the game is paused.
class Clip : public DisplayContainer {
 public:
  struct Placed {  // one child and the frames it stands on
    std::shared_ptr<DisplayObject> child;
    int firstFrame = 1;
    int lastFrame = 1;
    bool isOn(int frame) const { return frame >= firstFrame && frame <= lastFrame; }
  };

  Clip() = default;
  // Used by the symbol library.
  Clip(std::vector<Placed> pieces, int frameCount, std::map<std::string, int> labels);
  void setUp() override;

  int currentFrame() const { return _currentFrame; }
  int totalFrames() const { return _frameCount; }
  const std::map<std::string, int>& labels() const { return _labels; }
  std::string currentLabel() const;  // the last one at or before the current frame

  void gotoAndStop(int frame);
  void gotoAndStop(std::string_view label);  // unknown label: nothing
  void gotoAndPlay(int frame);
  void play();
  void stop();
  bool playing() const { return _playing; }
  void stopAll() override;

 protected:
  bool isAuthored() const override { return true; }

 private:
  void showFrame(int frame);
  void onFrame();

  std::vector<Placed> _pieces;
  int _frameCount = 1;
  std::map<std::string, int> _labels;
  int _currentFrame = 1;
  bool _playing = false;
  double _nextFrameAtMs = 0;
};
