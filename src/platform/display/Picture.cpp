/*
 * Draws the bitmap, gives its size as bounds and stamps it with its change count; without a
 * bitmap, the bounds are empty and the count is 0.
 */
#include "platform/display/Picture.h"

#include "platform/display/Canvas.h"
#include "platform/display/Stamp.h"

void Picture::drawContent(Canvas& canvas) {
  if (bitmap) canvas.drawBitmap(*bitmap, smoothing);
}

void Picture::addToStamp(Stamp& stamp) const {
  stamp.add(bitmap.get(), smoothing, bitmap ? bitmap->changes() : 0);
}

Rect Picture::contentBounds() const {
  if (!bitmap) return {};
  return {0, 0, static_cast<double>(bitmap->width()), static_cast<double>(bitmap->height())};
}
