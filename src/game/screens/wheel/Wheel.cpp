/*
 * Draws a wheel from its table and lends the winning icon to the wheel's parent while it is shown
 * off. Icons are kept in the order of the slots, so a slot's index finds its icon. A lifted icon
 * is no longer a child of the wheel: its place, turn, scale and child index are remembered in
 * `_lifted`, and each setRotation carries it along. Turning again, lifting another icon or
 * destroying the wheel first puts it back.
 */
#include "game/screens/wheel/Wheel.h"

#include <cmath>

#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/kit/assets/Textures.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTexture.h"

namespace {

std::string wedgeOf(int color) {
  if (color == 0) return "goldWedge";
  if (color == 1) return "greenWedge_" + std::to_string(Util::randRangeInt(1, 4));
  return color == 2 ? "blueWedge" : "pplWedge";
}

// Multipliers other than 2 and 5 fall through to the slot's numbered token, as do spins and items
// on the free wheel. The result may be null.
std::shared_ptr<VortTexture> iconOf(const WheelTable::Slot& slot, bool isFree) {
  const messages::Prize& prize = slot.prize;
  if (prize.type() == messages::Prize::MULTIPLIER && (prize.quantity() == 2 || prize.quantity() == 5))
    return WheelArt::picture("multiplier_" + std::to_string(prize.quantity()) + "x");
  if (!isFree && prize.type() == messages::Prize::SPINS) return WheelArt::picture("spinToken_1");
  if (!isFree && prize.type() == messages::Prize::ITEM)
    return Textures::getPremiumItemIconSmallTexture(prize.item_id());
  return WheelArt::picture("wheelToken_" + std::to_string(slot.icon));
}

}  // namespace

void Wheel::setUp() {
  name = isFree() ? "freeWheel" : "paidWheel";
  interactive = false;
  if (isFree()) {
    addWedges();
  } else {
    WheelArt::addCentered(*this, "DailySpin_Wheel");
  }
  // Icons come after the wheel's own pictures, so that they are drawn on top.
  for (const auto& slot : _table.slots()) addIcon(slot);
}

// Wedges and spokes are drawn standing on the hub, a little to the right of upright.
void Wheel::addWedges() {
  constexpr double Radius = 297, WedgeTurn = 75, SpokeTurn = 90, SpokeSpacing = 45;
  const auto add = [&](const std::string& picture, double rotation) {
    const auto image = addImage(WheelArt::picture(picture), 0, 0, 1, 1, rotation);
    image->setOffsetY(Radius);
    return image;
  };
  for (const auto& slot : _table.slots()) add(wedgeOf(slot.icon), WedgeTurn + slot.angle);
  for (double angle = 0; angle < 360; angle += SpokeSpacing) add("frame", SpokeTurn + angle)->setOffsetX(-1);
}

void Wheel::addIcon(const WheelTable::Slot& slot) {
  constexpr double Jitter = 5, FreeScale = 0.8, MostHeight = 104;
  auto texture = iconOf(slot, isFree());
  if (!texture)
    texture = WheelArt::picture("wheelToken_1");  // the server may name what we have no picture of
  // Paid icons are only ever shrunk: a height of 208 gives a scale of 0.5, one of 80 stays at 1.
  const double scale = isFree() ? FreeScale : std::min(1.0, MostHeight / texture->Height());
  const double distance = SLOT_DIST + Util::randSpread(Jitter), radians = slot.angle * Util::DegreeToRadian;
  _icons.push_back(addImage(texture, std::cos(radians) * distance, std::sin(radians) * distance, scale, scale,
                            slot.angle + Util::randSpread(Jitter)));
  _icons.back()->center();
}

void Wheel::destroy() {
  // A lifted icon belongs to the parent and would stay behind there when the wheel goes.
  putIconBack();
  removeFromParent();
  _icons.clear();
}

// Turning.

void Wheel::setRotating(bool rotating) {
  _rotating = rotating;
  if (rotating) return putIconBack();
  // Only the stored number changes here; the wheel already stands at that angle, so nothing is
  // redrawn.
  _turned = Util::normalizeAngle(_turned);
}

void Wheel::setRotation(double degrees) {
  VortElementContainer::setRotation(degrees);
  _turned = degrees;
  carryLiftedIcon();
}

// The icon that has won.

std::shared_ptr<VortImage> Wheel::getPrizeImage(int index) const {
  return index >= 0 && index < std::ssize(_icons) ? _icons[static_cast<std::size_t>(index)] : nullptr;
}

void Wheel::animatePrizeIcon(int index) {
  constexpr double Growth = 1.5, GrowSeconds = 0.2, LargeSeconds = 0.5, SwingSeconds = 0.1;
  const auto icon = getPrizeImage(index);
  if (!icon || !parent()) return;
  // Has to precede the snapshot below: if this icon is already lifted, its place, scale and index
  // would be read from the parent instead of the wheel.
  putIconBack();
  _lifted = {icon, getChildIndex(icon.get()), {icon->x(), icon->y()}, icon->rotation(), icon->scaleX()};
  parent()->addChildAt(icon, parent()->numChildren() - 1);
  // Off the wheel it no longer inherits the wheel's turn, so that is added to keep its look.
  icon->setRotation(icon->rotation() + rotation());
  carryLiftedIcon();

  std::vector<double> swings;
  // Swings are offsets from the upright found above; the closing 0 brings the icon back to it
  // after 1.1 seconds.
  for (const double swing : {7, -7, 6, -6, 5, -5, 4, -4, 3, -3, 0})
    swings.push_back(Util::normalizeAngle(icon->rotation() + swing));
  _lifted->wobbling =
      GenericEaser::stepProp(icon, "rotation", swings, std::vector(swings.size(), SwingSeconds));
  _lifted->sizing =
      GenericEaser::scaleTo(icon, _lifted->scale * Growth, _lifted->scale * Growth, GrowSeconds);
  // Growing takes 0.2 seconds, so the icon stays large for 0.3 before it shrinks.
  TimeMan::callAfter(bind(&Wheel::shrinkLiftedIcon), LargeSeconds);
}

void Wheel::shrinkLiftedIcon() {
  constexpr double Seconds = 0.8;
  // `_lifted` is set whenever this runs, because putIconBack, which empties it, also cancels the
  // call.
  _lifted->sizing =
      GenericEaser::scaleTo(_lifted->icon, _lifted->scale, _lifted->scale, Seconds, GenericEaser::ELASTIC);
}

void Wheel::carryLiftedIcon() {
  if (!_lifted) return;
  const Point place = localTransform().apply(_lifted->place);
  _lifted->icon->setX(place.x);
  _lifted->icon->setY(place.y);
}

void Wheel::putIconBack() {
  if (!_lifted) return;
  TimeMan::cancelCall(bind(&Wheel::shrinkLiftedIcon));
  // Both tweens stop before the old values are restored, or they would go on overwriting them.
  _lifted->sizing.halt();
  _lifted->wobbling.halt();
  const auto icon = addChildAt(_lifted->icon, std::min(_lifted->childIndex, numChildren()));
  icon->setX(_lifted->place.x);
  icon->setY(_lifted->place.y);
  icon->setRotation(_lifted->rotation);
  icon->setScaleX(_lifted->scale);
  icon->setScaleY(_lifted->scale);
  _lifted.reset();
}

// Light and dark.

void Wheel::setDarken(double level) {
  _darken = level;
  setTintMult(Util::interpolateColor(0x000000, 0xFFFFFF, level));
}

// Reaches the wheel's present children only, so a lifted icon keeps its brightness. `_darken` is
// left as it was.
void Wheel::setTintMult(std::uint32_t color) {
  const auto pictures = children();
  for (const auto& picture : *pictures) picture->setTintMult(color);
}

std::optional<double> Wheel::property(std::string_view name) const {
  return name == "darken" ? _darken : VortElementContainer::property(name);
}

bool Wheel::setProperty(std::string_view name, double value) {
  // Lets a tween drive the brightness by name; other names go on to the base class.
  if (name != "darken") return VortElementContainer::setProperty(name, value);
  setDarken(value);
  return true;
}
