#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/display/AsideDrawing.h"
#include "platform/gpu/Gpu.h"
#include "platform/window/TreePieces.h"

// The textures of the display tree's pieces. A piece is drawn anew when its look changes. While it only
// moves, turns, fades or swells a little, the GPU does that with the picture it has; once it stands still it
// is drawn sharp in its new place.
//
// What comes onto the display is drawn on another thread, and shows as one when all its pictures are there.
// What takes the place of something leaves no gap: it is drawn at once.
class PiecePictures {
 public:
  struct Quad {
    std::shared_ptr<GpuTexture> texture;  // none: nothing of the piece shows
    Matrix toDisplay;                     // from the texture's 0..1 to px
  };

  PiecePictures(std::shared_ptr<GpuContext> context, const Rect& screen)
      : _context(std::move(context)), _screen(screen) {}

  // A frame: the quads of its pieces, in their order, then `endFrame`.
  std::vector<Quad> quadsOf(const std::vector<TreePiece>& pieces, Quality quality);
  void endFrame();
  bool isSharp() const { return _wasSharp; }  // no piece of the last frame waits to be drawn anew

 private:
  struct Kept {
    std::weak_ptr<Object> node;  // another may come to the same address
    std::size_t look = 0;
    Matrix drawnAt, lastAt;
    Rect area;             // px that the texture covered when it was drawn
    bool isWhole = false;  // else cut off at the screen's edge
    std::shared_ptr<GpuTexture> texture;
    long lastMoved = 0, lastShown = 0;  // frames
    std::shared_ptr<AsideDrawing> drawing;
    bool hasWaited = false;  // and has not been shown since: it may change faster than it is drawn
  };
  Quad quadOf(const TreePiece& piece, Quality quality, bool mayWait);
  bool needsDrawing(const Kept& kept, const TreePiece& piece);
  void draw(Kept& kept, const TreePiece& piece, Quality quality, bool mayWait);
  void upload(Kept& kept, const Bitmap* picture);  // none: it could not be drawn

  std::shared_ptr<GpuContext> _context;
  Rect _screen;
  std::unordered_map<const DisplayObject*, Kept> _kept;
  // All nodes that the last frame showed, and how many large pictures each of them had, all below included.
  using LargePictures = std::unordered_map<const DisplayObject*, int>;
  void countIn(LargePictures& counts, const DisplayObject* node) const;
  LargePictures _shown, _showing;  // in the last frame, in this one
  OwnDrawing _newcomers;
  long _frame = 0;
  bool _maySharpen = true;  // one piece a frame, so that the end of a large motion is no hitch
  bool _isSharp = true, _wasSharp = true;
};
