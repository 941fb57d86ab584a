#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/display/Bitmap.h"
#include "platform/display/Clip.h"

// One picture for a sheet, drawn by the game's own code for authored art.
struct SheetPicture {
  std::string name;
  std::shared_ptr<Clip> art;
  Rect area;  // units; the part of the art that the picture shows

  std::shared_ptr<Bitmap> draw(double pixelsPerUnit) const;
  std::shared_ptr<Bitmap> drawStretched(int width, int height) const;  // px
};

// The whole viewBox of an SVG file, under the file's name. Throws std::runtime_error when it can't be read.
SheetPicture readPicture(const std::string& path);

// The pictures of a sheet: every file of a folder, by name; or every named group of one file, each in the
// place that it has there. Throws std::runtime_error.
std::vector<SheetPicture> readPictures(const std::string& folderOrFile);
