#pragma once

#include <cstdint>
#include <memory>

#include "framework/AppBase.h"
#include "renderer/elements/VortRect.h"

// A colour over the whole display, for a layer of the GPU stage. It takes all taps.
inline std::shared_ptr<VortRect> makeScreenCover(std::uint32_t color, double alpha = 1) {
  const Rect screen = AppBase::fullScreen();
  const auto cover = make<VortRect>(static_cast<int>(screen.width), static_cast<int>(screen.height), color);
  cover->setX(screen.x);
  cover->setY(screen.y);
  cover->setAlpha(alpha);
  return cover;
}
