#pragma once

#include <vector>

#include "game/screens/menus/UIModuleBase.h"

class VolumeSlider;

// The sliders for music and effects. The music follows the finger; both volumes are stored when a drag ends,
// and a sample tells how loud they are.
class SoundModule : public UIModuleBase {
 public:
  void setUp() override;
  void cleanup() override;

 private:
  std::vector<std::shared_ptr<VolumeSlider>> _sliders;
};
