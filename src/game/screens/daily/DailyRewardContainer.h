#pragma once

#include <memory>
#include <vector>

#include "renderer/elements/VortElementContainer.h"

class DailyRewardTile;

// The calendar of the daily screen: a row with an opening picture, a tile for each prize of the player's
// ladder, and some days beyond it.
class DailyRewardContainer : public VortElementContainer {
 public:
  using Tile = std::shared_ptr<DailyRewardTile>;

  void setUp() override;
  void cleanup();

  const std::vector<Tile>& tiles() const { return _tiles; }
  const Tile& today() const { return _today; }  // or none
  int getWidth() const;

 private:
  void addBumper();

  std::vector<Tile> _tiles;
  Tile _today;
  std::shared_ptr<VortImage> _bumper;
};
