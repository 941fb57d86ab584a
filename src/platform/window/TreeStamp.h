#pragma once

#include <cstddef>

class DisplayObject;

// Stands for the look of everything below a node; 0 when nothing of it is shown.
std::size_t treeStamp(const DisplayObject& node);
