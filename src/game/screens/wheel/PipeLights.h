#pragma once

#include <array>
#include <memory>

#include "renderer/elements/VortElementContainer.h"

// Lights that chase along the two pipes beside the winning sector of the paid wheel.
class PipeLights : public Object {
 public:
  void setUp() override;

  void addToWheel(VortElementContainer& wheel);
  void start(int segment);  // of 45 degrees; 0 is the one around the wheel's own right
  void stop();

 private:
  void chase();

  std::array<std::shared_ptr<VortElementContainer>, 2> _pipes;
  unsigned _frames = 0;
};
