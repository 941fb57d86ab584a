/*
 * Stacks the course maps into one content element and moves it behind a fixed window. addMaps lays
 * the maps out from the top and sets _mapHeight, on which the scroll limits rest. Movement comes
 * from TouchScroll, setScrollY or scrollTo; onScrollUpdate then hides what is out of view, and
 * swapMaps follows once the view has settled. Map units and window units differ by MapScale, so
 * heights are converted wherever the two meet.
 */
#include "game/screens/map/MapStrip.h"

#include <algorithm>
#include <utility>

#include "game/hole/courses/CourseDescriptor.h"
#include "game/hole/courses/MapCourses.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/TouchScroll.h"
#include "game/screens/map/Map.h"
#include "game/screens/map/MapHole.h"
#include "game/screens/map/MapScrollSounds.h"
#include "game/screens/tournament/TournamentMap.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr Rect StripWindow{0, 0, MapStrip::WindowWidth, MapStrip::WindowHeight};

std::vector<std::shared_ptr<CourseDescriptor>> coursesFromTop() {
  auto courses = MapCourses::getSortedCourses();
  std::ranges::reverse(courses);
  return courses;
}

std::shared_ptr<Map> makeCourseMap(const std::shared_ptr<CourseDescriptor>& course) {
  return course->isTournament() ? make<TournamentMap>(course) : make<Map>(course);
}

}  // namespace

// The sign owns the strip, so a strong callback to the sign would keep both alive for good.
MapStrip::MapStrip(const Callback<>& onScroll) : _onScroll(onScroll.weak()) {}

void MapStrip::setUp() {
  name = "map";
  addChild(make<VortTarget>(WindowWidth, WindowHeight));  // it can be dragged with or without pictures
  _content = addChild(make<VortElementContainer>());
  _content->setScaleX(MapScale);
  _content->setScaleY(MapScale);
  addMaps();
  // Starts at the bottom, with the first course: 2000 map units are 2060 high, which gives 560 -
  // 2060 = -1500. The 0 is for a strip shorter than the window.
  _content->setY(std::min(0.0, WindowHeight - height()));
  _sounds = make<MapScrollSounds>(_content);
  addEventListener("mouseDown", _sounds->bind(&MapScrollSounds::silence));
  // release clears the touch scrolling, so it is set up anew whenever the strip gets onto the
  // stage.
  addEventListener("addedToStage", bind(&MapStrip::initializeScroll));
}

// The courses.

bool MapStrip::update() {
  // Compares descriptors by pointer and in order, so a new object for the same course counts as a
  // change, too.
  const bool hasChanged = !std::ranges::equal(coursesFromTop(), _maps, {}, {}, &Map::course);
  if (hasChanged) {
    // Kept because addMaps overwrites _mapHeight. A new map 1000 units high moves the content by
    // 1030, from -500 to -1530.
    const int formerHeight = _mapHeight;
    addMaps();
    // New courses come on top: what the player looks at stays where it is.
    _content->setY(std::clamp(scrollY() - (_mapHeight - formerHeight) * MapScale,
                              std::min(0.0, WindowHeight - height()), 0.0));
    // On stage, TouchScroll has to be told the new height. Off stage that waits for addedToStage,
    // and only visibility is refreshed.
    onStage() ? initializeScroll() : onScrollUpdate();
  }
  for (const auto& map : _maps) map->update();
  return hasChanged;
}

void MapStrip::addMaps() {
  constexpr double FillerOverlap = 6;
  // Maps whose course is still listed are used again rather than rebuilt. Each one found is struck
  // from kept, so what is left at the end has lost its course and is cleaned up.
  auto kept = std::exchange(_maps, {});
  // The fillers go as well, and are added again below for the new height.
  _content->removeChildren();
  _mapHeight = 0;
  for (const auto& course : coursesFromTop()) {
    const auto known = std::ranges::find(kept, course, &Map::course);
    const auto map = known != kept.end() ? *known : makeCourseMap(course);
    std::erase(kept, map);
    map->setY(_mapHeight);
    _maps.push_back(_content->addChild(map));
    _mapHeight += map->getHeight();
  }
  for (const auto& map : kept) map->cleanup();
  const auto filler = Textures::CampaignSign->getTexture("filler");
  if (!filler) return;
  // Turned by 90 degrees, the picture's width becomes its height. With Corner's -3, one 300 wide
  // reaches from -297 to 3, and the lower one starts at _mapHeight - 3: each overlaps the maps by
  // 3.
  addFiller(FillerOverlap - filler->Width());
  addFiller(_mapHeight);
}

// What shows when the strip is pulled past an end.
void MapStrip::addFiller(double y) {
  constexpr Point Corner{840, -3};
  constexpr double Turn = 90;
  // Index 0 puts it behind the maps.
  const auto holder = _content->addChildAt(make<VortElementContainer>(), 0);
  holder->setY(y);
  holder->addImage(Textures::CampaignSign->getTexture("filler"), Corner.x, Corner.y, 1, 1, Turn);
}

std::shared_ptr<Map> MapStrip::mapOf(int holeId) const {
  const auto map = std::ranges::find_if(_maps, [&](const auto& map) { return map->containsHole(holeId); });
  return map != _maps.end() ? *map : nullptr;
}

std::shared_ptr<MapHole> MapStrip::pinOf(int holeId) const {
  const auto map = mapOf(holeId);
  return map ? map->getMapHole(holeId) : nullptr;
}

std::vector<int> MapStrip::coursesWhere(bool (Map::*holds)() const) const {
  std::vector<int> ids;
  for (const auto& map : _maps) {
    // _maps runs from the top, so inserting at the front gives the order from the bottom.
    if ((*map.*holds)()) ids.insert(ids.begin(), map->course()->id());
  }
  return ids;
}

void MapStrip::release() {
  TouchScroll::clearTouchScroll(_content);
  for (const auto& map : _maps) map->disposeLowResTextures();
}

// Scrolling.

void MapStrip::initializeScroll() {
  // Read before the content is put to 0 for TouchScroll, and restored at the end.
  const double position = scrollY();
  _content->setY(0);  // where scrolling starts from
  TouchScroll::setTouchScroll(_content, WindowHeight, static_cast<int>(height()), self(this),
                              bind(&MapStrip::onScrollUpdate), false, {}, true, bind(&MapStrip::swapMaps));
  TouchScroll::setContentPosition(_content, position);
}

void MapStrip::setScrollY(double y) {
  _content->setY(std::clamp(y, std::min(0.0, WindowHeight - height()), 0.0));
  onScrollUpdate();
  swapMaps();
}

void MapStrip::scrollTo(double y, double seconds, const Callback<>& onDone) {
  // Off the stage the strip jumps, and onDone runs before scrollTo returns.
  if (onStage()) return TouchScroll::AutoScrollContentTo(_content, static_cast<int>(y), seconds, onDone);
  setScrollY(y);
  onDone();
}

double MapStrip::centreOn(const Map& map, double y) {
  // A height of 200 on a map at 1000 gives (280 - 1200) * 1.03 = -947.6. The result may lie past
  // an end; setScrollY clamps it.
  return (WindowHeight / 2.0 - map.y() - y) * MapScale;
}

// Only what is in view is drawn.
void MapStrip::onScrollUpdate() {
  constexpr double PinHeight = 100;
  const double from = top(), to = from + WindowHeight;
  for (const auto& map : _maps) {
    map->setVisible(map->y() < to && map->y() + map->getHeight() > from);
    if (!map->visible) continue;
    for (const auto& pin : map->getHoles()) {
      const double foot = map->y() + pin->y();
      // A pin's y is its foot and the pin rises from there. With the view from 1000 to 1560, a
      // foot at 1640 still shows its pin, whose top is at 1540; a foot at 990 does not.
      pin->visible = foot > from && foot - PinHeight < to;
    }
  }
  _onScroll();
}

void MapStrip::swapMaps() {
  // Takes over the present position, so a jump is not heard as a movement in the next frame.
  _sounds->rest();
  for (const auto& map : _maps) map->swapMaps();
  _onScroll();
}

VortElement* MapStrip::hitTest(double localX, double localY) {
  // The maps reach far beyond the window, and the sign's clip affects only the drawing.
  return StripWindow.contains(localX, localY) ? VortElementContainer::hitTest(localX, localY) : nullptr;
}

VortElement* MapStrip::handleMouseEvent(PointerEvent& event, double localX, double localY) {
  if (!StripWindow.contains(localX, localY)) return nullptr;
  return VortElementContainer::handleMouseEvent(event, localX, localY);
}
