#pragma once

#include <cstddef>
#include <memory>

#include "platform/display/Bitmap.h"
#include "platform/gpu/GlContext.h"

class Display;
class GlWindow;

// Completes a frame in the window's back buffer: black, the GPU picture, the display tree over it. The tree
// is drawn anew only when its look has changed; without visible nodes it costs nothing.
class Compositor {
 public:
  Compositor(std::shared_ptr<GlWindow> window, std::shared_ptr<Gpu> gpu, std::shared_ptr<Display> display);

  void compose();
  // What `compose` has left in the back buffer, before it is shown.
  std::shared_ptr<Bitmap> picture();

 private:
  bool gpuPictureIsNew();
  void drawTree();
  void uploadTree(const Rect& area);
  void placeQuad(const Rect& area);

  std::shared_ptr<GlWindow> _window;
  std::shared_ptr<Gpu> _gpu;
  std::shared_ptr<Display> _display;

  std::weak_ptr<GpuContext> _lastContext;
  long _lastPresent = 0;

  // The tree as a texture that lies over the whole display, and the part of it that isn't clear.
  std::size_t _stamp = 0;
  std::unique_ptr<Bitmap> _tree;
  Rect _treeArea;
  std::shared_ptr<GlContext> _context;
  std::shared_ptr<GlTexture> _texture;
  std::shared_ptr<GpuVertexBuffer> _vertices;
  std::shared_ptr<GpuIndexBuffer> _indexes;
  std::shared_ptr<GpuProgram> _program;
};
