#pragma once

#include "platform/core/Geometry.h"

// The logical screen: everything is laid out on 1024 x 768 units, whatever the display. The display shows the
// full height, and the units are centred sideways: wide displays show more than 1024, from VisibleOffset on.
// Set once by the application when the display is ready.
class AppBase {
 public:
  static constexpr int ScreenWidth = 1024;
  static constexpr int ScreenHeight = 768;

  AppBase() = delete;

  static int VisibleWidth;      // units shown, the fraction cut
  static int VisibleOffset;     // x of the left edge: 0, or negative on wide displays
  static double PixelsPerUnit;  // display height / 768

  static void setDisplaySize(int widthPx, int heightPx);

  // What a layer over the whole display covers: one unit beyond the visible area on every side, because the
  // values above are cut to whole units.
  static Rect fullScreen();
};
