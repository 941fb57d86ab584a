// The world map: its pins and postcards, the cart, and which pictures are loaded.

#include <stdexcept>

#include "drive/Feature.h"
#include "drive/Session.h"
#include "drive/Sight.h"
#include "game/screens/map/CartDriver.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapSign.h"
#include "game/screens/map/MapStrip.h"
#include "game/screens/map/PlayerCart.h"
#include "game/screens/map/PostCard.h"
#include "platform/data/Json.h"

namespace {

// Finds the pins and postcards of the world map for taps and scrolling, and puts the map's
// condition into the state. Pins are asked of the strip, which is reached through the map's sign;
// if there is no sign, or no pin for the hole, this throws, so callers never get null. scrollToPin
// relies on that when it uses the sign without another check.
std::shared_ptr<MapHole> pinOfHole(int holeId) {
  const auto pin = MapSign::instance() ? MapSign::instance()->strip().pinOf(holeId) : nullptr;
  if (!pin) throw std::runtime_error("that hole is on no map");
  return pin;
}

Sight::Nodes findPin(const Line& line) {
  return {pinOfHole(line.integer(0))};
}

Sight::Nodes findPostCard(const Line& line) {
  return Sight().named("postcard" + line.word(0));
}

// A pin out of view is not in the scene to be looked for.
void scrollToPin(Session& session, const Line& line) {
  const auto pin = pinOfHole(line.integer(0));
  MapStrip& strip = MapSign::instance()->strip();
  // The scroll position is set outright, with no drags, from the pin's height on its own map.
  strip.setScrollY(MapStrip::centreOn(*strip.mapOf(pin->id()), pin->y()));
  // One frame lets the scene follow the new position before a tap looks for the pin.
  session.passFrames(1);
}

void describeMap(Json& state) {
  const auto& sign = MapSign::instance();
  // Off the map the whole `map` key is missing, so `expect map absent` is met there.
  if (!sign) return;
  // A `postcard` of 0 means that none is shown.
  state["map"] = {{"showing", MapSign::mapShowing()},
                  {"hole", sign->holeidPlayer()},
                  {"driving", sign->driver().cart().isMoving()},
                  {"cartInView", sign->isPlayerVisible()},
                  {"scroll", sign->strip().scrollY()},
                  {"postcard", PostCard::shown() ? PostCard::shown()->holeId() : 0},
                  {"gates", sign->strip().coursesWhere(&Map::hasLock)},
                  {"fine", sign->strip().coursesWhere(&Map::hasTextures)},
                  {"coarse", sign->strip().coursesWhere(&Map::hasLowResTextures)}};
}

const bool hasMap =
    Feature::add({.targets = {{"hole", "19", &findPin, &scrollToPin}, {"postcard", "5", &findPostCard}},
                  .describe = &describeMap});

}  // namespace
