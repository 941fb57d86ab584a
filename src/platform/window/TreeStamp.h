#pragma once

#include <cstddef>

class DisplayObject;

// Stands for the look of a node and everything below it, without the node's own place and colours.
std::size_t contentStamp(const DisplayObject& node);
