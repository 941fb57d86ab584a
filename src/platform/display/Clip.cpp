/*
 * Plays a timeline by adding and removing pieces as the current frame changes. The goto calls and
 * onFrame, which listens to enterFrame while the clip plays, all end in showFrame. Progress
 * follows the clock, so late ticks skip frames instead of slowing the clip.
 */
#include "platform/display/Clip.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/core/Platform.h"

namespace {

constexpr double FrameMs = 1000.0 / 30;

double nowMs() {
  const auto& clock = Platform::the().clock;
  return clock ? clock->runTimeMs() : 0;
}

}  // namespace

Clip::Clip(std::vector<Placed> pieces, int frameCount, std::map<std::string, int> labels)
    : _pieces(std::move(pieces)), _frameCount(std::max(1, frameCount)), _labels(std::move(labels)) {}

void Clip::setUp() {
  for (const Placed& piece : _pieces)
    if (piece.isOn(_currentFrame)) addChild(piece.child);
}

std::string Clip::currentLabel() const {
  std::string current;
  int begin = 0;
  for (const auto& [label, frame] : _labels) {
    // The map is sorted by name, not by frame, so all labels are looked at. Of two on the same
    // frame the first by name wins.
    if (frame > _currentFrame || frame <= begin) continue;
    current = label;
    begin = frame;
  }
  return current;
}

void Clip::gotoAndStop(int frame) {
  stop();
  showFrame(frame);
}

void Clip::gotoAndStop(std::string_view label) {
  const auto found = _labels.find(std::string(label));
  if (found != _labels.end()) gotoAndStop(found->second);
}

void Clip::gotoAndPlay(int frame) {
  showFrame(frame);
  play();
}

void Clip::play() {
  if (_playing || _frameCount == 1) return;
  _playing = true;
  _nextFrameAtMs = nowMs() + FrameMs;
  addEventListener("enterFrame", bind(&Clip::onFrame));
}

void Clip::stop() {
  if (!_playing) return;
  _playing = false;
  removeEventListener("enterFrame", bind(&Clip::onFrame));
}

void Clip::stopAll() {
  stop();
  // Pieces off the current frame aren't added as children, so they are stopped from the list.
  for (const Placed& piece : _pieces) piece.child->stopAll();
  DisplayContainer::stopAll();
}

void Clip::onFrame() {
  const double behindMs = nowMs() - _nextFrameAtMs;
  if (behindMs < 0) return;
  // A tick 70 ms late makes 1 + 2 = 3 frames: from frame 9 of 10 to (8 + 3) % 10 + 1 = 2. The due
  // time moves by whole frames, so the remainder isn't lost.
  const int frames = 1 + static_cast<int>(behindMs / FrameMs);
  _nextFrameAtMs += frames * FrameMs;
  showFrame((_currentFrame - 1 + frames) % _frameCount + 1);
}

// Touches only the pieces that come or go: all others stay as code left them.
void Clip::showFrame(int frame) {
  frame = std::clamp(frame, 1, _frameCount);
  const int before = _currentFrame;
  _currentFrame = frame;
  int place = 0;  // behind the last piece that stands on this frame
  for (const Placed& piece : _pieces) {
    const bool was = piece.isOn(before), is = piece.isOn(frame);
    if (was && !is) removeChild(piece.child.get());
    if (!was && is) addChildAt(piece.child, std::min(place, numChildren()));
    const int index = childIndex(piece.child.get());
    if (index >= 0) place = index + 1;
  }
}
