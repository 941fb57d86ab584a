#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "platform/core/Geometry.h"
#include "platform/display/DisplayObject.h"

struct _RsvgHandle;

// A piece of authored vector art: a small SVG document of its own, shared by all instances, and drawn at the
// resolution of whatever it is drawn on.
class SvgDrawing {
 public:
  // `content`: elements with everything that they refer to.
  explicit SvgDrawing(std::string content) : _content(std::move(content)) {}

  const Rect& bounds() const;  // measured once, on any thread
  bool covers(Point point) const;
  void draw(Canvas& canvas);  // reads the document at the first time and keeps it
  // The same on any thread, with a document of its own. An unreadable one is left out without a word.
  void drawAside(Canvas& canvas) const;

 private:
  using Document = std::shared_ptr<_RsvgHandle>;
  Document read(bool reportsErrors) const;
  void draw(Canvas& canvas, _RsvgHandle* document) const;

  std::string _content;
  Document _document;
  bool _isRead = false;
  mutable std::once_flag _measured;
  mutable Rect _bounds;
};

// A drawing as a node of the display tree.
class SvgNode : public DisplayObject {
 public:
  explicit SvgNode(std::shared_ptr<SvgDrawing> drawing, bool isStill = false)
      : _drawing(std::move(drawing)), _isStill(isStill) {}
  bool covers(Point local) const override { return _drawing->covers(local); }
  void drawContent(Canvas& canvas) override {
    _isStill ? _drawing->drawAside(canvas) : _drawing->draw(canvas);
  }

 protected:
  Rect contentBounds() const override { return _drawing->bounds(); }
  std::shared_ptr<DisplayObject> stillContent() const override {
    return std::make_shared<SvgNode>(_drawing, true);
  }

 private:
  std::shared_ptr<SvgDrawing> _drawing;
  bool _isStill;
};
