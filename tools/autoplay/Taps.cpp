/*
 * Finds places on the screen to tap and puts them into script lines or session taps. Buttons are
 * gathered from two trees, the stage of VortElements and the display list, and come back as global
 * points in one list. For cards it seeks a spot that no card above covers.
 */
#include "autoplay/Taps.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "drive/Session.h"
#include "drive/Sight.h"
#include "framework/Util.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/ui/ButtonBase.h"
#include "platform/core/Platform.h"
#include "platform/display/Display.h"
#include "renderer/elements/VortStage.h"

namespace {

void addButtons(const VortElementContainer& elements, std::vector<Point>& places) {
  for (int i = 0; i < elements.numChildren(); ++i) {
    const auto element = std::dynamic_pointer_cast<VortElementContainer>(elements.getChildAt(i));
    // A hidden or inactive container takes everything inside it out of the search.
    if (!element || !element->visible || !element->interactive) continue;
    if (const auto button = std::dynamic_pointer_cast<ButtonBase>(element)) {
      // A button counts as one place, its middle, and isn't searched further.
      places.push_back(button->localToGlobal({button->width() / 2, button->height() / 2}));
    } else {
      addButtons(*element, places);
    }
  }
}

void addButtons(const DisplayContainer& nodes, const DisplayContainer& root, std::vector<Point>& places) {
  for (const auto& node : nodes.children()) {
    const auto container = std::dynamic_pointer_cast<DisplayContainer>(node);
    if (!container || !container->visible) continue;
    // A container that listens for clicks is added and its children are still searched, so both
    // can be in the list. mouseEnabled rules out only the container itself, mouseChildren all that
    // is below it.
    if (container->mouseEnabled && container->hasEventListener(Util::TouchClickEvent)) {
      const Rect area = container->boundsIn(&root);
      places.push_back({area.x + area.width / 2, area.y + area.height / 2});
    }
    if (container->mouseChildren) addButtons(*container, root, places);
  }
}

// Measured from the card's middle in its own coordinates, so the card's place on the screen is
// already accounted for.
bool coversPoint(const GameCard& card, Point global) {
  constexpr double HalfWidth = 46, HalfHeight = 64;
  const Point local = card.globalToLocal(global);
  return std::abs(local.x) < HalfWidth && std::abs(local.y) < HalfHeight;
}

}  // namespace

std::vector<Point> findButtons() {
  std::vector<Point> places;
  const DisplayContainer& root = *Platform::the().display->root();
  addButtons(*KestrinTarvo::GameStage, places);
  addButtons(root, root, places);
  return places;
}

std::optional<Point> findOpenPlace(const GameBoard& board, const GameCard& card) {
  const auto cards = board.tableauCards();
  const auto self =
      std::find_if(cards.begin(), cards.end(), [&](const auto& other) { return other.get() == &card; });
  // A card that isn't in the tableau has no open place.
  if (self == cards.end()) return std::nullopt;
  // The middle is tried first, then places towards the edges. The farthest, 36 and 50 from the
  // middle, still lie within the card's half size of 46 by 64.
  for (const double y : {0.0, -50.0, 50.0, -25.0, 25.0}) {
    for (const double x : {0.0, -36.0, 36.0, -18.0, 18.0}) {
      const Point place = card.localToGlobal({x, y});
      const auto hides = [place](const auto& other) { return coversPoint(*other, place); };
      // Cards later in the list count as lying on top, so only those after this one can hide it.
      if (std::none_of(std::next(self), cards.end(), hides)) return place;
    }
  }
  return std::nullopt;
}

std::string placeWords(Point place) {
  return std::to_string(std::lround(place.x)) + " " + std::to_string(std::lround(place.y));
}

std::optional<std::string> tapLine(const Sight& sight, const std::string& name) {
  const Sight::Nodes nodes = sight.named(name);
  if (nodes.empty()) return std::nullopt;
  // Takes the first piece of that name and aims at its middle, without asking whether something
  // covers it. An area at 10, 40 that is 25 wide and 20 high gives "tap 23 50".
  const Rect& area = sight.pieceOf(*nodes.front())->area;
  return "tap " + placeWords({area.x + area.width / 2, area.y + area.height / 2});
}

bool tapIfReached(Session& session, const Sight& sight, const Sight::Nodes& nodes) {
  Point place;
  try {
    place = sight.aimAt(nodes);
  } catch (const std::runtime_error&) {
    // Only a failure to aim means false; an error from the tap itself goes through to the caller.
    return false;
  }
  session.tap(place);
  return true;
}
