#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

class CourseDescriptor;
class MapHole;
class PostCard;
class VortTextRendered;
class VortTextureAtlas;

// The map of one course, in its map units: picture, banner, pins, postcards and star gate.
//
// A map that scrolls into view shows a coarse picture; the fine one is loaded when the scrolling rests. All
// maps share a limit for each kind, and the one that was seen longest ago gives its pictures up.
class Map : public VortElementContainer {
 public:
  static inline bool UseLowResMaps = true;
  static constexpr std::size_t MaxMapsLoaded = 3, MaxLowResMapsLoaded = 10;

  explicit Map(std::shared_ptr<CourseDescriptor> course);
  void setUp() override;
  virtual void cleanup();  // when its course leaves the world map

  const std::shared_ptr<CourseDescriptor>& course() const { return _course; }
  int getHeight() const;
  bool containsHole(int holeId) const { return getMapHole(holeId) != nullptr; }
  std::shared_ptr<MapHole> getMapHole(int holeId) const;  // or none
  const std::vector<std::shared_ptr<MapHole>>& getHoles() const { return _holes; }

  virtual void setVisible(bool isInView);
  void swapMaps();  // the scrolling rests: time for the fine picture
  void disposeTextures();
  void disposeLowResTextures();  // and the fine ones
  bool hasTextures() const { return _mapAtlas != nullptr; }
  bool hasLowResTextures() const { return _lowResPicture != nullptr; }

  // Shows the player's progress. A map out of view catches up when it comes in.
  virtual void update();
  virtual void updateFriends();
  void updateGags();
  bool hasLock() const { return _lock != nullptr; }
  void animateLock();

  void addPlayerToMap(const std::shared_ptr<VortElement>& player);
  void addCameraToMap(const std::shared_ptr<VortElement>& camera, bool onTop);  // else under the player

 protected:
  static std::shared_ptr<VortTextRendered> addMapText(VortElementContainer& holder, const Rect& box,
                                                      std::string_view text, int style, double size);
  virtual void addBanner();
  virtual void buildHighResMap();
  void showHighResMap(const std::shared_ptr<VortTexture>& whole);  // of the course's sheet; or none

 private:
  void updateLock();
  void buildLock();
  void buildLowResMap();
  void onHighResUploaded();

  std::shared_ptr<CourseDescriptor> _course;
  std::vector<std::shared_ptr<MapHole>> _holes;
  std::vector<std::shared_ptr<PostCard>> _postCards;  // as long as the fine picture
  // From the bottom: the pictures; ornaments and postcards; banner, pins and player.
  std::shared_ptr<VortElementContainer> _pictures, _ornaments, _pins;
  std::shared_ptr<VortTextureAtlas> _mapAtlas;  // the course's, while this map has it loaded
  std::shared_ptr<VortImage> _picture, _lowResPicture;
  std::shared_ptr<VortElementContainer> _lock;
};
