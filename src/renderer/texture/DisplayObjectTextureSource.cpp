/*
 * Turns a live display object into texture pixels, either drawn at once by getBitmapData() or
 * handed out by takeDrawing() as a drawing for later. Both scale the object's filters for the
 * moment and then restore them.
 */
#include "renderer/texture/DisplayObjectTextureSource.h"

#include "framework/Util.h"
#include "platform/display/Picture.h"
#include "renderer/VortUtils.h"

DisplayObjectTextureSource::DisplayObjectTextureSource(std::shared_ptr<DisplayObject> object, int width,
                                                       int height, bool transparent, double pixelDensity)
    : VortTextureSource(width, height, transparent,
                        pixelDensity > 0 ? pixelDensity : VortUtils::ScreenPixelDensity),
      _object(std::move(object)) {}

void DisplayObjectTextureSource::getBitmapData(const PixelsCallback& callback) {
  const double scale = filterScale * bitmapScaleFactor();
  Util::scaleFilterTree(*_object, scale);
  const auto bitmap = displayObjectToTextureBitmap(*_object);
  // Undoes the scaling: after 0.5 above this multiplies by 2, so repeated uploads don't shrink the
  // filters further.
  Util::scaleFilterTree(*_object, 1 / scale);
  callback(bitmap);
}

AsideDrawing::Draw DisplayObjectTextureSource::takeDrawing() {
  // Without a drawing, upload() turns to getBitmapData().
  if (dynamic_cast<const Picture*>(_object.get())) return nullptr;  // it is drawn already
  const double scale = filterScale * bitmapScaleFactor();
  Util::scaleFilterTree(*_object, scale);
  auto draw = takeDrawingOf(*_object);
  Util::scaleFilterTree(*_object, 1 / scale);
  return draw;
}

std::string DisplayObjectTextureSource::toString() const {
  return "DisplayObjectTextureSource " + _object->name + " " + sizeText();
}
