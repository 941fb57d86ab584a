#pragma once

#include <memory>

class DisplayContainer;
class DisplayObject;

// Gives an authored frame another size, in its parent's units: only its middle stretches, the edges with
// their corners keep their shape. A picture of the frame takes its place, with the same top and the same
// middle sideways; it is answered.
std::shared_ptr<DisplayObject> resizeFrame(DisplayContainer& parent,
                                           const std::shared_ptr<DisplayObject>& frame, double width,
                                           double height);
