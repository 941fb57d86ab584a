#pragma once

#include <memory>

#include "game/hole/achievements/PlayerAchievement.h"
#include "renderer/elements/VortElementContainer.h"

class GenericEaser;
class PowerupCard;
class VortTexture;

// One row of the achievements dialog. A reward that waits lies on it as a pulsing card; a tap claims it, and
// the card then flies to the player's picture.
class AchievementListItem : public VortElementContainer {
 public:
  explicit AchievementListItem(PlayerAchievement achievement);
  void setUp() override;

  const PlayerAchievement& achievement() const { return _achievement; }

  // The row is drawn when it enters the list, and gives its texture back when it leaves.
  void enter(VortElementContainer& list);
  void leave();
  void cleanup();

 private:
  void addRewardCard();
  void pulse();
  void stopPulse();
  void onTap();
  void onClaimedReward();
  void flyReward();

  PlayerAchievement _achievement;
  std::shared_ptr<VortTexture> _plaque;
  std::shared_ptr<PowerupCard> _card;
  std::weak_ptr<GenericEaser> _pulse;
};
