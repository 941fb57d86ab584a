/*
 * Derives the shared screen metrics from the display's size in pixels, with the height as the
 * fixed measure.
 */
#include "framework/AppBase.h"

int AppBase::VisibleWidth = 0;
int AppBase::VisibleOffset = 0;
double AppBase::PixelsPerUnit = 1;

void AppBase::setDisplaySize(int widthPx, int heightPx) {
  PixelsPerUnit = static_cast<double>(heightPx) / ScreenHeight;
  // 1920 x 1080 gives 1365 units and an offset of -170.
  VisibleWidth = static_cast<int>(static_cast<double>(widthPx) / heightPx * ScreenHeight);
  VisibleOffset = static_cast<int>((VisibleWidth - ScreenWidth) / -2.0);
}

Rect AppBase::fullScreen() {
  return {VisibleOffset - 1.0, -1, VisibleWidth + 2.0, ScreenHeight + 2.0};
}
