#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/Gate.h"
#include "game/hole/achievements/PlayerAchievement.h"
#include "renderer/elements/VortElementContainer.h"

class VortTexture;

// The toast that drops in from the top edge when a tier is reached. One shows at a time, where it hides no
// free card's rank; the others wait. Achievements::showAchievementNotification decides whether there is one.
class AchievementNotification : public VortElementContainer {
 public:
  static constexpr std::size_t MaxQueueLength = 5;  // the oldest gives way

  // It shows the achievement as it is now, however long it has to wait.
  AchievementNotification(PlayerAchievement achievement, int tier);

  static std::shared_ptr<AchievementNotification> onScreen();  // or none
  static bool isAnyWaiting();
  const PlayerAchievement& achievement() const { return _achievement; }
  int tier() const { return _tier; }

  void show();
  // What else needs their place takes it: a toast that is there leaves, and all wait until the hold goes.
  [[nodiscard]] static Gate::Hold takePlace(const std::string& reason);

 private:
  static void showNext();
  bool dropIn();  // false: not now
  std::optional<double> findPlace() const;
  void onClockCleared();
  void hide();
  void cleanup();

  PlayerAchievement _achievement;
  int _tier;
  bool _isLeaving = false;
  std::shared_ptr<VortTexture> _plaque;
};
