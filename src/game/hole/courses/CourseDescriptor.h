#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "platform/data/Value.h"

class GameBackground;
class HoleDescriptor;
class SoundSource;
class VortTextRendered;
class VortTextureAtlas;

// A course: a group of holes with their scenery, music and map. data/courses/README.md describes the
// documents.
class CourseDescriptor {
 public:
  // Builds and registers a course without its holes. Throws std::runtime_error when something required lacks.
  static std::shared_ptr<CourseDescriptor> buildFromJSON(const ValueMap& obj);

  int id() const { return _id; }
  const std::string& name() const { return _name; }  // in the player's language
  bool isTournament() const { return _isTournament; }
  const std::shared_ptr<SoundSource>& music() const { return _music; }

  // The map; sizes in map units, or in pixels for the picture that stands in while the map is loading.
  bool hasMap() const { return _mapTextureAtlas != nullptr; }
  const std::shared_ptr<VortTextureAtlas>& mapTextureAtlas() const { return _mapTextureAtlas; }
  const std::shared_ptr<VortTextureAtlas>& mapLowResTexture() const { return _mapLowResTexture; }
  int mapWidth() const { return _mapWidth; }
  int mapHeight() const { return _mapHeight; }
  int lowResMapWidth() const { return _lowResMapWidth; }
  int lowResMapHeight() const { return _lowResMapHeight; }
  double sortVal() const { return _sortVal; }  // place among the courses of the map
  Point mapBannerLocation() const { return _mapBannerLocation; }
  std::vector<std::shared_ptr<VortTextRendered>> buildMapText() const;

  // In the order of their ids.
  const std::vector<std::shared_ptr<HoleDescriptor>>& holes() const { return _holes; }
  void addHole(const std::shared_ptr<HoleDescriptor>& hole);  // in place of one of the same id
  std::shared_ptr<HoleDescriptor> getHole(int holeId) const;  // or none
  std::shared_ptr<HoleDescriptor> getHoleByIndex(int index) const;

  // A course may have several sceneries, each for a part of its holes.
  std::shared_ptr<GameBackground> background() const;  // the first, or none
  std::shared_ptr<GameBackground> getBackgroundForHole(int holeId) const;

 private:
  void readSceneries(const ValueMap& obj);
  void readMap(const ValueMap& map);

  int _id = 0;
  std::string _name;
  bool _isTournament = false;
  std::vector<std::shared_ptr<GameBackground>> _sceneries;
  std::shared_ptr<SoundSource> _music;
  std::shared_ptr<VortTextureAtlas> _mapTextureAtlas, _mapLowResTexture;
  int _mapWidth = 0, _mapHeight = 0, _lowResMapWidth = 0, _lowResMapHeight = 0;
  double _sortVal = 0;
  Point _mapBannerLocation;
  ValueList _mapText;
  std::vector<std::shared_ptr<HoleDescriptor>> _holes;
};
