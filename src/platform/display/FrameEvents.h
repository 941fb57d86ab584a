#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/display/DisplayObject.h"

// Who hears the display's beat. A node that gets an "enterFrame" or "exitFrame" listener is noted here, so a
// frame reaches it on or off the display without a walk through the tree.
class FrameEvents {
 public:
  // Notes the node when the event is one of the two.
  static void listens(DisplayObject& node, std::string_view type);
  // Tells all nodes that listen, in the order in which they began to.
  static void dispatch(std::string_view type);

 private:
  using Nodes = std::vector<std::weak_ptr<DisplayObject>>;
  static Nodes* nodes(std::string_view type);
};
