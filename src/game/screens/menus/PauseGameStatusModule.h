#pragma once

#include "game/screens/menus/UIModuleBase.h"

class HoleDescriptor;

// The upper sign of the pause menu: the hole in play, its stroke, and the player's best result there.
class PauseGameStatusModule : public UIModuleBase {
 public:
  void setUp() override;

 private:
  void showHole(const HoleDescriptor& hole, int stroke);
  void showNoHole();
  void showBest(int score, int stars);
};
