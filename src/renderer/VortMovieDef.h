#pragma once

#include <memory>
#include <utility>
#include <vector>

class VortTexture;

// The pictures of a flip-book and their speed, shared by every VortMovie that plays it. A picture may stand
// several times in a row: it is held that much longer.
class VortMovieDef {
 public:
  VortMovieDef(std::vector<std::shared_ptr<VortTexture>> frames, double frameRate, bool repeating = true)
      : Frames(std::move(frames)),
        FrameRate(frameRate),
        SecondsPerFrame(1 / frameRate),
        Repeating(repeating) {}

  const std::vector<std::shared_ptr<VortTexture>> Frames;  // none: that frame shows nothing
  const double FrameRate;                                  // a second; 0: stands still
  const double SecondsPerFrame;
  const bool Repeating;
};
