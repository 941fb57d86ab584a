/*
 * Lays out the daily reward calendar: an opening picture, then one tile for each day in a line.
 * The first day is worked out from the daily tally and the reward index, and the prizes of the
 * ladder go to the tiles in order from there.
 */
#include "game/screens/daily/DailyRewardContainer.h"

#include <algorithm>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/hole/courses/Daily.h"
#include "game/kit/ui/ArtText.h"
#include "game/screens/daily/DailyRewardTile.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

void DailyRewardContainer::setUp() {
  constexpr int FewestTiles = 6, Overlap = 15;
  name = "calendar";
  addBumper();

  const auto& ladder = PlayerItems::DailyReward;
  // One tile more than there are prizes, but at least 6: 7 prizes make 8 tiles, 4 make 6. Tiles
  // past the ladder get a null prize.
  const int prizes = static_cast<int>(ladder.size()), tiles = std::max(FewestTiles, prizes + 1);
  // A tally of 10 with index 3 starts at day 7, or at day 6 once today's hole is completed.
  int firstDay = Daily::dailyTally() - std::clamp(PlayerItems::DailyRewardIndex, 0, tiles);
  if (Daily::hasCompleted() && firstDay > 0) --firstDay;
  for (int i = 0; i < tiles; ++i) {
    const auto tile =
        addChild(make<DailyRewardTile>(firstDay + i, i < prizes ? &ladder.begin()[i] : nullptr));
    // The first tile is moved 15 units back over the picture's edge; the others follow one tile
    // width apart.
    tile->setX(_bumper->texture()->Width() - Overlap + i * DailyRewardTile::Width + tile->offsetX());
    tile->setY(tile->offsetY());
    _tiles.push_back(tile);
    if (tile->isToday()) _today = tile;
  }
}

void DailyRewardContainer::addBumper() {
  constexpr double Scale = 0.5;
  const auto art = Platform::the().symbols->create("link_dayZero");
  art->setScaleX(Scale);
  art->setScaleY(Scale);
  writeArtText(*art, "inst_dayX", L["COME_BACK_DAILY"]);
  _bumper = addImage(VortUtils::displayObjectToTexture(art));
}

int DailyRewardContainer::getWidth() const {
  return static_cast<int>(_bumper->texture()->Width()) +
         static_cast<int>(_tiles.size()) * DailyRewardTile::Width;
}

void DailyRewardContainer::cleanup() {
  removeChildren();
  // The tiles are no longer children here, so they are reached through _tiles.
  for (const Tile& tile : _tiles) tile->cleanup();
  _bumper->texture()->Atlas.dispose();
}
