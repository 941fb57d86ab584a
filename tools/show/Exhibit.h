#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/display/Bitmap.h"

// Something that can be looked at: an authored symbol, a particle file, a font. A new kind is a class of its
// own and a line in the table of openExhibit.
class Exhibit {
 public:
  virtual ~Exhibit() = default;

  virtual Rect area() const = 0;  // units
  // Draws the whole area; `target` is of the right size and holds the ground.
  virtual void draw(Bitmap& target, double pixelsPerUnit) = 0;

  virtual int frame() const { return 1; }
  virtual int frameCount() const { return 1; }
  virtual void showFrame(const std::string& /*numberOrLabel*/) {}
  virtual void setPlaying(bool /*playing*/) {}
  virtual void advance() {}  // 60 times a second

  // Files whose change makes it worth opening again.
  virtual std::vector<std::string> files() const { return {}; }
};

// `what`: a file, or the name of a symbol, picture or font. Throws std::runtime_error when there is none.
std::unique_ptr<Exhibit> openExhibit(const std::string& what);

// ground: 0xAARRGGBB.
std::shared_ptr<Bitmap> drawExhibit(Exhibit& exhibit, double pixelsPerUnit, std::uint32_t ground = 0);
