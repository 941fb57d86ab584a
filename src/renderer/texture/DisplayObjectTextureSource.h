#pragma once

#include "renderer/texture/VortTextureSource.h"

// A node of the display tree, drawn at every upload as it is then.
class DisplayObjectTextureSource : public VortTextureSource {
 public:
  // A density of 0 stands for the display's.
  DisplayObjectTextureSource(std::shared_ptr<DisplayObject> object, int width, int height,
                             bool transparent = true, double pixelDensity = 0);

  void getBitmapData(const PixelsCallback& callback) override;
  std::shared_ptr<DisplayObject> artOf(const std::string&) const override { return _object; }
  std::string toString() const override;

  AsideDrawing::Draw takeDrawing() override;

  // Of outlines and shadows while the node is drawn: they count in the source's pixels.
  double filterScale = 1;

 private:
  std::shared_ptr<DisplayObject> _object;
};
