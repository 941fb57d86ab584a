#pragma once

#include <memory>

class PlayerAchievement;
class VortTexture;

// The picture of one achievement, with its ribbon, name, bar and checks. Each is on a sheet of its own, which
// the caller disposes.
struct AchievementPlaque {
  static std::shared_ptr<VortTexture> forRow(const PlayerAchievement& achievement);
  static std::shared_ptr<VortTexture> forToast(const PlayerAchievement& achievement, int tierReached);
};
