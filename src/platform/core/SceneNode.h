#pragma once

#include <optional>
#include <string_view>

#include "platform/core/EventDispatcher.h"

// What the display tree and the GPU scene have in common, and all that a motion needs to know of its target:
// numeric properties by name, whether the node is shown, and how to take it away.
class SceneNode : public EventDispatcher {
 public:
  // Classes with properties of their own answer for them and pass all others to their base.
  virtual std::optional<double> property(std::string_view name) const = 0;
  virtual bool setProperty(std::string_view name, double value) = 0;

  virtual bool onStage() const = 0;
  virtual void removeFromParent() = 0;
};
