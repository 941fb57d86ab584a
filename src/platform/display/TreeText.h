#pragma once

#include <string>

class DisplayObject;

// A display tree to read, for tests and tools. One line for each node, children indented:
//   Clip "inst_card" (20, 10, 90, 120) hidden frame 2 of 5
// The rectangle holds the bounds in the parent's coordinates.
std::string treeText(const DisplayObject& node);
