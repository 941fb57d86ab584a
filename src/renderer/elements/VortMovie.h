#pragma once

#include <memory>

#include "platform/core/Callback.h"
#include "renderer/VortMovieDef.h"
#include "renderer/elements/VortElement.h"

class UpdateEvent;
class VortTextureBinding;

// Plays a flip-book while it is on the stage, from frame 0 on. It moves on by at most one frame per update.
//
// A movie that doesn't repeat stops on its last frame, dispatches "complete" and calls its completion
// function, which stays set for the next end. The function's object is kept alive until the movie leaves the
// stage.
class VortMovie : public VortElement {
 public:
  explicit VortMovie(std::shared_ptr<VortMovieDef> def, bool smoothing = true);

  // Frames at or past the end wrap. The completion function stays as it is unless one is given.
  void gotoAndPlay(int frame, const Callback<>& onComplete = nullptr);
  void gotoAndStop(int frame);
  void setFrame(int frame);
  void play(const Callback<>& onComplete = nullptr);
  void stop() { _playing = false; }
  bool isPlaying() const { return _playing; }
  void setFunctionOnComplete(const Callback<>& onComplete = nullptr) { _onComplete = onComplete; }

  const std::shared_ptr<VortTexture>& frame() const;
  int getCurrentFrame() const { return _frameNumber; }
  const std::shared_ptr<VortMovieDef>& movieDef() const { return _def; }

  void onFrameUpdate(UpdateEvent& event);

  void render(const Matrix& toClip, double parentAlpha) override;
  VortElement* hitTest(double localX, double localY) override;
  bool isBeingDrawn(int sinceFrame) const override;
  void finishDrawing() override;
  bool usesAtlas(const VortTextureAtlas& atlas) const override;

 protected:
  void attach() override;
  void detach() override;

 private:
  void bindFrame();

  std::shared_ptr<VortMovieDef> _def;
  std::shared_ptr<VortTextureBinding> _binding;  // of the frame's sheet
  const VortTextureAtlas* _boundAtlas = nullptr;
  Callback<> _onComplete;
  int _frameNumber = 0;
  double _frameTime = 0;  // seconds not yet spent on a step
  bool _smoothing;
  bool _playing = true;
};
