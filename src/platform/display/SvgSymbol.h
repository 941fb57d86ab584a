#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Geometry.h"
#include "platform/display/Clip.h"
#include "platform/display/Filter.h"
#include "platform/display/SvgDrawing.h"
#include "platform/display/TextFormat.h"

// One piece of an authored symbol, as read from its file: a clip with pieces of its own, a drawing, a text
// that the program writes, or another symbol.
struct SvgPiece {
  enum class Kind { Clip, Drawing, Text, Symbol };

  struct TextBox {
    Rect box;
    TextFormat format;
    bool embedded = true;
    bool multiline = false;
    std::string sample;
  };

  Kind kind = Kind::Clip;
  std::string name;
  Matrix transform;
  double alpha = 1;
  bool visible = true;
  Filters filters;
  int firstFrame = 1;  // of the clip around it
  int lastFrame = EveryFrame;
  static constexpr int EveryFrame = 1 << 20;

  std::vector<SvgPiece> pieces;
  int frameCount = 1;
  std::map<std::string, int> labels;
  bool plays = false;

  std::shared_ptr<SvgDrawing> drawing;
  TextBox text;
  std::string symbol;
};

enum class SvgErrors { Reported, Ignored };

// Reads an SVG file by the conventions of art/README.md. None, and one debug line, when it can't be read.
std::shared_ptr<const SvgPiece> readSvgSymbol(const std::string& path,
                                              SvgErrors errors = SvgErrors::Reported);
