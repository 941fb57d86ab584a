#pragma once

#include <memory>
#include <string_view>

#include "platform/display/DisplayContainer.h"

class Clip;

// One sign of the pause and options menu. A module builds all of itself in `setUp` and lives as long as the
// open menu. Game time stands still meanwhile: whatever moves or waits in a module runs on real time.
class UIModuleBase : public DisplayContainer {
 public:
  // When the menu closes. The base's takes the module off its parent.
  virtual void cleanup() { removeFromParent(); }

 protected:
  // Adds the module's art, standing still on that frame.
  void addArt(std::string_view symbol, int frame = 1);

  std::shared_ptr<Clip> _art;
};
