/*
 * Turns a text's name for a picture into a display object. The start of the name selects the
 * source: the network, a loaded texture sheet, or a short list of symbols. Network pictures are
 * returned empty and filled later, while the other two are complete on return or throw.
 */
#include "game/kit/ui/DialogPicture.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string_view>

#include "framework/Util.h"
#include "framework/res/ResLoader.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/Picture.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

// Servers name pictures, too: only these symbols are made for them.
constexpr std::array<std::string_view, 3> AllowedSymbols = {"link_bramwick_happy", "link_character_lookLeft",
                                                            "link_lifeIcon"};

// Refers to the atlas variable instead of copying it, so a lookup sees what the variable holds at
// that moment, which may be null.
struct NamedAtlas {
  std::string_view name;
  const Textures::Atlas& atlas;
};
const NamedAtlas Atlases[] = {{"Cards", Textures::Cards},       {"Cardbacks", Textures::Cardbacks},
                              {"MiscGame", Textures::MiscGame}, {"Megas", Textures::Megas},
                              {"Map", Textures::Map},           {"CampaignSign", Textures::CampaignSign},
                              {"Powerups", Textures::Powerups}, {"Store", Textures::Store}};

std::shared_ptr<DisplayObject> fromNetwork(const std::string& url) {
  const auto picture = make<Picture>();
  // The loader gets only a weak reference: a node dropped before its picture arrives is not kept
  // alive, and the late result is ignored.
  const auto show = [picture = std::weak_ptr(picture)](const ResLoader::Resource& loaded) {
    const auto shown = picture.lock();
    const auto* const bitmap = std::get_if<std::shared_ptr<Bitmap>>(&loaded);
    // A result that holds no bitmap leaves the node empty.
    if (shown && bitmap) shown->bitmap = *bitmap;
  };
  ResLoader::getResource(url, ResLoader::BITMAP, show);
  return picture;
}

// "Textures.MiscGame.pail"
std::shared_ptr<DisplayObject> fromSheet(const std::string& path) {
  const std::vector<std::string> parts = Util::split(path, ".");
  // The name must have exactly three parts, so a texture whose own name contains a dot is not
  // found.
  const auto* const named =
      std::find_if(std::begin(Atlases), std::end(Atlases),
                   [&](const NamedAtlas& atlas) { return parts.size() == 3 && atlas.name == parts[1]; });
  const auto texture =
      named != std::end(Atlases) && named->atlas ? named->atlas->getTexture(parts[2]) : nullptr;
  if (!texture) throw std::invalid_argument("no such texture");
  const auto picture = make<Picture>(texture->getBitmapData());
  // Brings the bitmap from pixels to the texture's nominal size: with twice as many pixels across
  // as TextureWidth, the scale is 0.5.
  picture->setScaleX(texture->TextureWidth / texture->PixelWidth);
  picture->setScaleY(texture->TextureHeight / texture->PixelHeight);
  return picture;
}

}  // namespace

std::shared_ptr<DisplayObject> makeDialogPicture(const std::string& source) {
  // Matches "https" as well. The prefixes are tested before the list of symbols, so that list does
  // not limit them.
  if (source.starts_with("http")) return fromNetwork(source);
  if (source.starts_with("Textures")) return fromSheet(source);
  const bool allowed =
      std::find(AllowedSymbols.begin(), AllowedSymbols.end(), source) != AllowedSymbols.end();
  if (!allowed) throw std::invalid_argument("no such picture");
  return Platform::the().symbols->create(source);
}
