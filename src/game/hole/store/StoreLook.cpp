/*
 * Supplies the store's pieces with textures, text labels and coordinate helpers. The lookups by
 * name or item pass through orClear(), so a missing texture becomes a transparent card instead of
 * a null pointer. The placing helpers build on each other: lift() uses convert() and place(), and
 * addText() ends in place(). No state is kept here between calls.
 */
#include "game/hole/store/StoreLook.h"

#include "game/core/player/PremiumItems.h"
#include "game/core/shell/DevicePlatform.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "platform/core/Platform.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortElementContainer.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/BitmapTextureSource.h"
#include "renderer/texture/VortTextureAtlas.h"

StoreLook::Texture StoreLook::orClear(const Texture& texture) {
  constexpr int CardWidth = 92, CardHeight = 128;
  if (texture) return texture;
  // Made anew for each null texture, on an atlas of its own, so two missing pictures don't share
  // one.
  const auto clear = std::make_shared<Bitmap>(CardWidth, CardHeight, true, 0);
  return make<VortTextureAtlas>(make<BitmapTextureSource>(clear, 1))->addWhole();
}

StoreLook::Texture StoreLook::piece(const std::string& name) {
  // A sheet that isn't loaded gives a clear card too. card(), by contrast, needs Textures::Cards
  // to be there.
  return orClear(Textures::Store ? Textures::Store->getTexture(name) : nullptr);
}

StoreLook::Texture StoreLook::card(const std::string& name) {
  return orClear(Textures::Cards->getTexture(name));
}

StoreLook::Texture StoreLook::itemCard(int itemId) {
  return orClear(Textures::getPremiumItemIconLargeTexture(itemId));
}

StoreLook::Texture StoreLook::itemPicture(int itemId) {
  const std::string symbol = PremiumItems::imageClass(itemId);
  if (symbol.empty()) return orClear(nullptr);
  return VortUtils::displayObjectToTexture(Platform::the().symbols->create(symbol));
}

std::shared_ptr<VortImage> StoreLook::addCentered(VortElementContainer& parent, const Texture& texture,
                                                  Point place, double scale) {
  const auto image = parent.addImage(texture, place.x, place.y, scale, scale);
  image->center();
  return image;
}

std::shared_ptr<VortTextRendered> StoreLook::addText(VortElementContainer& parent, std::string_view text,
                                                     const Lettering& lettering, double width, double height,
                                                     Point where) {
  // The box is cut to whole units: a width of 120.7 becomes 120.
  const auto label = make<VortTextRendered>(
      static_cast<int>(width), static_cast<int>(height), text,
      TextStyles::getTextFormat(lettering.style, lettering.size, lettering.align), lettering.multiline);
  label->setFilters(TextStyles::getTextFilters(lettering.style, lettering.size));
  if (lettering.align == TextAlign::Center) label->center();
  place(*label, where);
  return parent.addChild(label);
}

void StoreLook::place(VortElement& element, Point place) {
  element.setX(place.x);
  element.setY(place.y);
}

void StoreLook::scale(VortElement& element, double scale) {
  element.setScaleX(scale);
  element.setScaleY(scale);
}

Point StoreLook::convert(Point point, const VortElement& from, const VortElement& to) {
  // Goes by way of global coordinates, so neither element has to contain the other, but both must
  // hang in the same scene.
  return to.globalToLocal(from.localToGlobal(point));
}

void StoreLook::lift(const std::shared_ptr<VortElement>& element, VortElementContainer& layer, int index) {
  // Converted before the element is added to the layer, since that changes its parent. With
  // unscaled parents at x 100 and 30, an element at 20 moves to 90. Scale and rotation are not
  // converted, and an element without a parent keeps its x and y as they are.
  if (element->parent()) place(*element, convert({element->x(), element->y()}, *element->parent(), layer));
  layer.addChildAt(element, index < 0 ? layer.numChildren() : index);
}

double StoreLook::cardScale() {
  return DevicePlatform::current().cardPDAdjust();
}

bool StoreLook::isWide() {
  // A scale of exactly 1 is not wide.
  return DevicePlatform::current().layoutScale > 1;
}
