/*
 * Steps through the frames of a movie definition with the time of each update and draws the
 * current one as a quad. While on a stage it listens for frame updates; onFrameUpdate() spends the
 * time and setFrame() changes the picture. The sheet is bound anew only when a frame comes from
 * another one.
 */
#include "renderer/elements/VortMovie.h"

#include <utility>

#include "framework/TimeMan.h"
#include "renderer/elements/VortStage.h"
#include "renderer/texture/VortTextureAtlas.h"

VortMovie::VortMovie(std::shared_ptr<VortMovieDef> def, bool smoothing)
    : _def(std::move(def)), _smoothing(smoothing) {}

const std::shared_ptr<VortTexture>& VortMovie::frame() const {
  // Gives the reference something to point to when there are no frames; callers test for null.
  static const std::shared_ptr<VortTexture> None;
  return _def->Frames.empty() ? None : _def->Frames[static_cast<std::size_t>(_frameNumber)];
}

// Play.

void VortMovie::setFrame(int frame) {
  if (_def->Frames.empty()) return;
  // With 10 frames, 12 becomes 2. The frame must not be negative, as % keeps the sign. Off the
  // stage only the number is kept, and attach() binds later.
  _frameNumber = frame % static_cast<int>(_def->Frames.size());
  if (stage()) bindFrame();
}

void VortMovie::gotoAndPlay(int frame, const Callback<>& onComplete) {
  setFrame(frame);
  play(onComplete);
}

void VortMovie::gotoAndStop(int frame) {
  setFrame(frame);
  stop();
}

void VortMovie::play(const Callback<>& onComplete) {
  if (onComplete) _onComplete = onComplete;
  _playing = true;
}

void VortMovie::onFrameUpdate(UpdateEvent& event) {
  if (!_playing) return;
  _frameTime += event.UpdateIdealDelta;
  if (_frameTime < _def->SecondsPerFrame) return;
  // The rest is kept for the next update: at 0.1 seconds a frame, an update of 0.25 makes one step
  // and leaves 0.15, enough for another step next time.
  _frameTime -= _def->SecondsPerFrame;
  if (_def->Repeating || _frameNumber + 1 < static_cast<int>(_def->Frames.size()))
    return setFrame(_frameNumber + 1);

  // Stops before telling anyone, so that a listener or the completion function can start the movie
  // again and have it stay so.
  stop();
  dispatch("complete");
  const Callback<> onComplete = _onComplete;  // may replace itself
  onComplete();
}

// Life on a stage.

void VortMovie::attach() {
  // Forgetting the sheet makes bindFrame() bind on this stage even if the frame hasn't changed.
  _boundAtlas = nullptr;
  bindFrame();
  TimeMan::frameListen(bind(&VortMovie::onFrameUpdate));
}

void VortMovie::detach() {
  TimeMan::stopFrameListen(bind(&VortMovie::onFrameUpdate));
  if (!stage()->comesBack()) _onComplete = _onComplete.weak();
}

void VortMovie::bindFrame() {
  VortTextureAtlas* const atlas = frame() ? &frame()->Atlas : nullptr;
  if (atlas == _boundAtlas) return;
  _boundAtlas = atlas;
  _binding = atlas ? atlas->bind(*stage()) : nullptr;
}

// Drawing.

void VortMovie::render(const Matrix& toClip, double parentAlpha) {
  // Asks again at each drawing while the sheet is not uploaded, so one that was dropped comes
  // back.
  if (frame() && (!_binding || !_binding->uploaded())) _binding = frame()->Atlas.bind(*stage());
  if (!_binding || !_binding->uploaded()) return;
  const double a = parentAlpha * alpha();
  const bool blends = frame()->Atlas.textureSource()->transparent() || a != 1;
  QuadBatcher& quads = stage()->quads();
  quads.setStyle({_binding->texture(), _smoothing, BlendFactor::One,
                  blends ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero});
  quads.add(*frame(), localTransform().then(toClip), fadedTints(a));
}

VortElement* VortMovie::hitTest(double localX, double localY) {
  if (!frame()) return nullptr;
  const VortTexture& texture = *frame();
  return Rect{texture.OffsetX, texture.OffsetY, texture.Width(), texture.Height()}.contains(localX, localY)
             ? this
             : nullptr;
}

bool VortMovie::isBeingDrawn(int sinceFrame) const {
  return _binding && _binding->isBeingDrawn(sinceFrame);
}

void VortMovie::finishDrawing() {
  if (_binding) _binding->finishDrawing();
}

bool VortMovie::usesAtlas(const VortTextureAtlas& atlas) const {
  return frame() && &frame()->Atlas == &atlas;
}
