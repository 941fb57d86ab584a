/*
 * Shows a shared bitmap as a node of the display tree, or nothing while the pointer is null.
 */
#pragma once

#include <memory>

#include "platform/display/Bitmap.h"
#include "platform/display/DisplayObject.h"

// A bitmap on the display tree; several pictures may show one bitmap.
class Picture : public DisplayObject {
 public:
  explicit Picture(std::shared_ptr<Bitmap> bitmap = nullptr, bool smoothing = true)
      : bitmap(std::move(bitmap)), smoothing(smoothing) {}

  std::shared_ptr<Bitmap> bitmap;
  bool smoothing;

  void drawContent(Canvas& canvas) override;
  void addToStamp(Stamp& stamp) const override;

 protected:
  Rect contentBounds() const override;
  // The copy shares the bitmap, not just its looks, so pixels changed later change in it too.
  std::shared_ptr<DisplayObject> stillContent() const override {
    return std::make_shared<Picture>(bitmap, smoothing);
  }
};
