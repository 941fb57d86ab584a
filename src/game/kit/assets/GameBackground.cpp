/*
 * Looks the chosen name up in the foreground's sheet, if there is one.
 */
#include "game/kit/assets/GameBackground.h"

#include "renderer/texture/VortTextureAtlas.h"

std::shared_ptr<VortTexture> GameBackground::storeForegroundTexture() const {
  return foregroundAtlas ? foregroundAtlas->getTexture(_storeForegroundName) : nullptr;
}
