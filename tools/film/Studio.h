#pragma once

#include <cairo.h>

#include <map>
#include <memory>
#include <string>
#include <utility>

#include "pack/SheetPicture.h"
#include "platform/data/JsonFwd.h"

// Draws the scenes of a screenplay (art/film/README.md) from cut-out pictures.
class Studio {
 public:
  Studio(std::string pictureFolder, int width, int height);

  // Good until the next call.
  const Bitmap& shoot(const Json& scene, double seconds);

 private:
  using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
  struct CutOut {
    std::shared_ptr<Bitmap> bitmap;
    Surface surface;
    Rect area;
    double pixelsPerUnit;
  };
  static Surface surfaceOf(Bitmap& bitmap);

  void drawLayer(const Json& layer, double sceneSeconds);
  void drawPicture(const std::string& name, double alpha);
  const CutOut& cutOut(const std::string& name, double scale);

  std::string _folder;
  Bitmap _frame;
  Surface _surface;
  std::unique_ptr<cairo_t, decltype(&cairo_destroy)> _cairo;
  std::map<std::pair<std::string, int>, CutOut> _cutOuts;  // by picture and size
};
