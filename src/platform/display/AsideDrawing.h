#pragma once

#include <functional>
#include <memory>
#include <mutex>

class Bitmap;

// How much the game's own thread draws in one frame. A little is drawn sooner than handed over; many little
// pictures hold up the frame as a large one does.
class OwnDrawing {
 public:
  // Counts a picture in. False: it had better be drawn aside.
  bool takes(int px) { return (_px += px) < Most; }
  static bool isLarge(int px) { return px >= Most; }
  void endFrame() { _px = 0; }

 private:
  static constexpr int Most = 128 * 128;
  int _px = 0;
};

// A picture that another thread draws while the game goes on. Whoever can't wait for it draws it himself.
class AsideDrawing {
 public:
  // Touches nothing that the game uses: see DisplayObject::still.
  using Draw = std::function<std::shared_ptr<Bitmap>()>;

  // Calls `onDrawn` on the game's thread when the picture is there, unless nobody holds the drawing by then.
  // None: a program without background work.
  static std::shared_ptr<AsideDrawing> start(Draw draw, std::function<void()> onDrawn);

  explicit AsideDrawing(Draw draw) : _draw(std::move(draw)) {}

  // Draws it at the first call; others wait for that one. None when it can't be drawn.
  std::shared_ptr<Bitmap> picture();

 private:
  std::once_flag _drawn;
  Draw _draw;
  std::shared_ptr<Bitmap> _picture;
};
