/*
 * Looks up a picture by name and gives a blank one when the sheet is null or lacks it, so callers
 * can use the result without a check.
 */
#include "game/hole/hud/HudPicture.h"

#include "game/kit/assets/Textures.h"
#include "platform/display/Bitmap.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

std::shared_ptr<VortTexture> hudPicture(const char* name) {
  return hudPicture(Textures::MiscGame, name);
}

std::shared_ptr<VortTexture> hudPicture(const std::shared_ptr<VortTextureAtlas>& sheet,
                                        const std::string& name) {
  if (const auto texture = sheet ? sheet->getTexture(name) : nullptr) return texture;
  // Built at the first miss and kept, so later misses share one atlas.
  static const auto nothing =
      make<VortTextureAtlas>(make<BitmapTextureSource>(std::make_shared<Bitmap>(1, 1), 1));
  return nothing->addWhole();
}
