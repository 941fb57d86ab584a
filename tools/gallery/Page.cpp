/*
 * Turns points of the logical screen into pixels and hands them to the installed display as
 * pointer events, so scripts use the display's own input.
 */
#include "Page.h"

#include "framework/AppBase.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"

namespace {

// With a VisibleOffset of 100 and 2 pixels per unit, (150, 40) becomes (100, 80).
Point pixels(double x, double y) {
  return {(x - AppBase::VisibleOffset) * AppBase::PixelsPerUnit, y * AppBase::PixelsPerUnit};
}

}  // namespace

void Page::press(double x, double y) {
  const Point px = pixels(x, y);
  Platform::the().display->pointerDown(px.x, px.y);
}
void Page::move(double x, double y) {
  const Point px = pixels(x, y);
  Platform::the().display->pointerMove(px.x, px.y);
}
void Page::release(double x, double y) {
  const Point px = pixels(x, y);
  Platform::the().display->pointerUp(px.x, px.y);
}
