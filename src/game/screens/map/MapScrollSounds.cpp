/*
 * Turns the movement of the map into sound by comparing its y, frame by frame, with the one
 * before. Between start and stop a frame listener does this; the loop and the fling are separate
 * channels, each held only while it plays.
 */
#include "game/screens/map/MapScrollSounds.h"

#include <cmath>
#include <utility>

#include "framework/TimeMan.h"
#include "game/kit/assets/SoundEffects.h"
#include "platform/sound/Sound.h"
#include "renderer/elements/VortElement.h"

MapScrollSounds::MapScrollSounds(std::shared_ptr<VortElement> content) : _content(std::move(content)) {}

void MapScrollSounds::start() {
  _lastY = _content->y();
  TimeMan::frameListen(bind(&MapScrollSounds::onFrame));
}

void MapScrollSounds::stop() {
  TimeMan::stopFrameListen(bind(&MapScrollSounds::onFrame));
  silence();
}

void MapScrollSounds::silence() {
  rest();
  stopFling();
}

void MapScrollSounds::rest() {
  if (const auto loop = std::exchange(_loop, nullptr)) loop->stop();
  _lastY = _content->y();
}

void MapScrollSounds::stopFling() {
  if (const auto fling = std::exchange(_fling, nullptr)) fling->stop();
}

void MapScrollSounds::onFrame() {
  constexpr double LeastStep = 1, FlingStep = 20;  // units a frame
  constexpr double LoopVolume = 0.5, FlingVolume = 0.3;
  constexpr int StillFrames = 20, Repeats = 1000;
  const double step = _content->y() - _lastY;
  _lastY = _content->y();
  if (std::abs(step) <= LeastStep) {
    // It takes 20 still frames in a row to end the loop, so a short pause in a drag doesn't break
    // it up.
    if (_loop && --_stillFramesLeft == 0) rest();
    return;
  }
  _stillFramesLeft = StillFrames;
  // A negative product means that the map has turned round. _lastStep is never 0, as still frames
  // return before it is set.
  if (step * _lastStep < 0) stopFling();
  // The speed must still be growing: a step of 25 after one of 12 starts the whirr, 22 after 25
  // does not.
  if (!_fling && std::abs(step) > FlingStep && std::abs(step) > std::abs(_lastStep)) {
    _fling = SoundEffects::play(SoundEffects::MapSignScrollFling, FlingVolume);
    if (_fling) _fling->addEventListener("soundComplete", bind(&MapScrollSounds::stopFling));
  }
  _lastStep = step;
  if (!_loop) _loop = SoundEffects::play(SoundEffects::MapSignScrollLoop, LoopVolume, Repeats);
}
