#pragma once

#include "game/hole/HoleTime.h"
#include "renderer/elements/VortImage.h"

// The red rim of a slot that has no room for the card that is flying to it.
class BlockerGlow : public VortImage {
 public:
  BlockerGlow();
  void setUp() override;

  void show();
  void hide();
  // It stays red when its slot is shaded.
  void setColorTransform(const ColorTransform&) override {}

 private:
  HoleMotion _fade;
};
