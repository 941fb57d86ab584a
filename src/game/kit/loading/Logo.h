#pragma once

#include "platform/core/Callback.h"

// The game's name on the GPU scene: it stands in the middle while the game starts, floats up as the sky drops
// away, bounces when all is ready and slides out when the game begins.
class Logo {
 public:
  Logo() = delete;

  static constexpr double LOGO_LOGIN_REST_Y = 250;

  static void show();
  static bool isShown();
  static void hide(bool animate = false);
  static void floatUp();
  static void bounce(const Callback<>& onDone = nullptr);
};
