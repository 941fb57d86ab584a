/*
 * Fades a red-tinted card rim in and out through one shared motion, faster in than out.
 */
#include "game/hole/store/BlockerGlow.h"

#include "game/hole/store/StoreLook.h"

BlockerGlow::BlockerGlow() : VortImage(StoreLook::card("CardGlow")) {}

void BlockerGlow::setUp() {
  constexpr std::uint32_t RedOnly = 0xFF0000;
  VortImage::setUp();
  center();
  StoreLook::scale(*this, StoreLook::cardScale());
  setTintMult(RedOnly);
  setAlpha(0);
  interactive = false;
}

void BlockerGlow::show() {
  constexpr double Seconds = 0.15;
  // Starts from nothing, even if an earlier fade has left the rim half visible.
  setAlpha(0);
  _fade.moveTo(self(this), "alpha", 1, Seconds);
}

void BlockerGlow::hide() {
  constexpr double Seconds = 0.35;
  _fade.moveTo(self(this), "alpha", 0, Seconds);
}
