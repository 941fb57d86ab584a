#pragma once

#include <memory>
#include <string>
#include <utility>

#include "platform/core/Geometry.h"
#include "platform/display/DisplayObject.h"

struct _RsvgHandle;

// A piece of authored vector art: a small SVG document of its own, read at first use, shared by all
// instances, and drawn at the resolution of whatever it is drawn on.
class SvgDrawing {
 public:
  // `content`: elements with everything that they refer to.
  explicit SvgDrawing(std::string content) : _content(std::move(content)) {}

  const Rect& bounds();  // measured once
  bool covers(Point point);
  void draw(Canvas& canvas);

 private:
  void read();

  std::string _content;
  std::shared_ptr<_RsvgHandle> _document;
  bool _measured = false;
  Rect _bounds;
};

// A drawing as a node of the display tree.
class SvgNode : public DisplayObject {
 public:
  explicit SvgNode(std::shared_ptr<SvgDrawing> drawing) : _drawing(std::move(drawing)) {}
  bool covers(Point local) const override { return _drawing->covers(local); }
  void drawContent(Canvas& canvas) override { _drawing->draw(canvas); }

 protected:
  Rect contentBounds() const override { return _drawing->bounds(); }

 private:
  std::shared_ptr<SvgDrawing> _drawing;
};
