#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/AsideDrawing.h"
#include "platform/display/Bitmap.h"
#include "renderer/ArtSelection.h"

class VortTextureAtlas;

// Plans a sheet of the selected pieces of authored art, and draws it whenever it is uploaded.
class ArtPacker {
 public:
  struct Options {
    int textureWidth, textureHeight;  // units
    int maxWidth;                     // units; wider pieces are drawn at one pixel per unit
    double density;                   // pixels per unit
    int padding;                      // pixels
  };

  ArtPacker(const ArtSelection& selection, const Options& options);

  // Its pictures bear the pieces' names.
  std::shared_ptr<VortTextureAtlas> makeAtlas() const;
  // By how much a piece's picture must be enlarged to have its size: above 1 for wide pieces.
  double enlargement(const std::string& name) const;

 private:
  struct Picture {
    std::shared_ptr<DisplayObject> piece;
    Rect area;          // on the sheet
    Point frameOffset;  // px; of the area from the piece's origin
    Matrix toSheet;     // from the piece's coordinates
    double filterScale;
    double density;
  };
  class Source;
  struct Sheet {  // what stays with the atlas for later uploads
    ArtSelection selection;
    std::vector<Picture> pictures;
    int width = 1, height = 1;
    AsideDrawing::Draw takeDrawing() const;
  };

  bool place(const std::vector<std::shared_ptr<DisplayObject>>& pieces, int width, int height);
  Picture measure(const std::shared_ptr<DisplayObject>& piece) const;

  Options _options;
  std::shared_ptr<Sheet> _sheet;
};
