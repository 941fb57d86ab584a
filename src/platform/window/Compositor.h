#pragma once

#include <memory>
#include <vector>

#include "platform/display/Bitmap.h"
#include "platform/gpu/GlContext.h"
#include "platform/window/PiecePictures.h"

class Display;
class GlWindow;

// Completes a frame in the window's back buffer: black, the GPU picture, and the display tree over it, piece
// by piece from kept pictures (PiecePictures). Without visible nodes the tree costs nothing.
//
// A program whose GPU picture is at rest stops drawing it in every frame, and listens to "pictureWanted" on
// the GPU surface instead. Frames in which the tree stands still, too, are then left out.
class Compositor {
 public:
  Compositor(std::shared_ptr<GlWindow> window, std::shared_ptr<Gpu> gpu, std::shared_ptr<Display> display);

  // False: the frame is left out, and the window must go on showing the one before.
  bool compose();
  // The frame, before it is shown.
  std::shared_ptr<Bitmap> picture();

 private:
  void drawFrame();
  bool gpuPictureIsNew();
  void drawPieces();
  void prepareQuad();
  Rect screen() const;

  std::shared_ptr<GlWindow> _window;
  std::shared_ptr<Gpu> _gpu;
  std::shared_ptr<Display> _display;

  std::weak_ptr<GpuContext> _lastContext;
  long _lastPresent = 0;
  int _framesLeftOut = 0;

  std::shared_ptr<GlContext> _context;
  std::vector<TreePiece> _pieces;
  PiecePictures _pictures;
  std::shared_ptr<GpuVertexBuffer> _vertices;
  std::shared_ptr<GpuIndexBuffer> _indexes;
  std::shared_ptr<GpuProgram> _program;
};
