#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

class Map;
class MapHole;
class MapScrollSounds;

// The maps of all courses, stacked into one strip with the first at the bottom, and the window through which
// the player sees and drags it. Scroll positions are units of the window: 0 at the top, negative below.
class MapStrip : public VortElementContainer {
 public:
  static constexpr int WindowHeight = 560;
  static constexpr double MapScale = 1.03;  // units of the window to a map unit
  static constexpr double WindowWidth = 840 * MapScale;

  // onScroll is called after every move, and its object is held weakly.
  explicit MapStrip(const Callback<>& onScroll);
  void setUp() override;

  // Follows the list of courses and the player's progress. True when the courses have changed.
  bool update();
  void swapMaps();  // loads the fine pictures of the maps in view
  void release();   // off the stage: frees all pictures

  const std::vector<std::shared_ptr<Map>>& maps() const { return _maps; }  // the topmost first
  std::shared_ptr<Map> mapOf(int holeId) const;                            // or none
  std::shared_ptr<MapHole> pinOf(int holeId) const;
  std::vector<int> coursesWhere(bool (Map::*holds)() const) const;  // their ids, from the bottom

  double height() const { return _mapHeight * MapScale; }
  double top() const {
    return -scrollY() / MapScale;
  }  // of what is in view, in map units from the strip's top
  double scrollY() const { return _content->y(); }
  void setScrollY(double y);
  void scrollTo(double y, double seconds, const Callback<>& onDone = nullptr);
  // The scroll position that has a height of a map in the middle of the window.
  static double centreOn(const Map& map, double y);

  MapScrollSounds& sounds() { return *_sounds; }

  // What is clipped takes no taps.
  VortElement* hitTest(double localX, double localY) override;
  VortElement* handleMouseEvent(PointerEvent& event, double localX, double localY) override;

 private:
  void addMaps();
  void addFiller(double y);
  void initializeScroll();
  void onScrollUpdate();

  Callback<> _onScroll;
  std::shared_ptr<VortElementContainer> _content;
  std::vector<std::shared_ptr<Map>> _maps;
  int _mapHeight = 0;  // of all maps, in map units
  std::shared_ptr<MapScrollSounds> _sounds;
};
