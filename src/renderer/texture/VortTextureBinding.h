#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/display/AsideDrawing.h"
#include "platform/gpu/Gpu.h"

// The texture of one sheet on the GPU. The sheet's source fills it, at once or later. Elements draw nothing
// until it is there.
class VortTextureBinding {
 public:
  VortTextureBinding(std::shared_ptr<GpuContext> context, std::shared_ptr<OwnDrawing> ownDrawing, int frame)
      : _context(std::move(context)), _ownDrawing(std::move(ownDrawing)), _madeAt(frame) {}

  const std::shared_ptr<GpuObject>& texture() const { return _texture; }
  bool uploaded() const { return _texture != nullptr; }
  bool attempted() const { return _attempted; }  // an upload has ended, well or not

  // Once, when an upload has ended; at once when one has.
  void callWhenReady(const Callback<>& onReady);
  std::vector<Callback<>> takeWaiting() { return std::exchange(_waiting, {}); }

  // For sources. No bitmap, or no bytes: the upload has failed. After `dispose` both do nothing.
  void uploadTexture(const Bitmap* bitmap);
  void uploadCompressedTexture(std::span<const std::uint8_t> file);
  // Whether a picture of this size is drawn at once, or else aside.
  bool drawsHere(int px) { return _ownDrawing->takes(px); }
  // Uploads the picture when another thread has drawn it. False: no other thread will.
  bool drawAside(AsideDrawing::Draw draw);

  bool isBeingDrawn(int sinceFrame) const { return _drawing && _madeAt <= sinceFrame; }
  void finishDrawing();  // for those who can't wait

  void dispose();

 private:
  void uploadEnded();

  std::shared_ptr<GpuContext> _context;     // none: disposed
  std::shared_ptr<OwnDrawing> _ownDrawing;  // the stage's
  int _madeAt;                              // frame of the stage
  std::shared_ptr<GpuObject> _texture;
  bool _attempted = false;
  std::shared_ptr<AsideDrawing> _drawing;
  std::vector<Callback<>> _waiting;
};
