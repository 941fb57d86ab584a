/*
 * Turns a display tree into indented text by recursion. treeText starts at depth 0, and write puts
 * down a node's own line before it goes on to the children, so a parent stands above its children
 * and they keep their order.
 */
#include "platform/display/TreeText.h"

#include <sstream>

#include "platform/display/Clip.h"
#include "platform/display/Picture.h"
#include "platform/display/Shape.h"
#include "platform/display/StateButton.h"
#include "platform/display/TextField.h"

namespace {

// The first match wins, so a type that derives from another one in this list has to be tested
// before its base. What matches none is called a Drawing.
const char* kindOf(const DisplayObject& node) {
  if (dynamic_cast<const Clip*>(&node)) return "Clip";
  if (dynamic_cast<const StateButton*>(&node)) return "StateButton";
  if (dynamic_cast<const DisplayContainer*>(&node)) return "Container";
  if (dynamic_cast<const TextField*>(&node)) return "TextField";
  if (dynamic_cast<const Picture*>(&node)) return "Picture";
  if (dynamic_cast<const Shape*>(&node)) return "Shape";
  return "Drawing";
}

void write(std::ostream& out, const DisplayObject& node, int depth) {
  const Rect bounds = node.boundsUnder(node.transform());
  // Two spaces for each level: depth 3 gives six.
  out << std::string(static_cast<std::size_t>(depth) * 2, ' ') << kindOf(node) << " \"" << node.name << "\" ("
      << bounds.x << ", " << bounds.y << ", " << bounds.width << ", " << bounds.height << ")";
  if (!node.visible) out << " hidden";
  if (const auto* clip = dynamic_cast<const Clip*>(&node)) {
    out << " frame " << clip->currentFrame() << " of " << clip->totalFrames();
  }
  if (const auto* field = dynamic_cast<const TextField*>(&node)) out << " '" << field->text() << "'";
  out << '\n';
  if (const auto* container = dynamic_cast<const DisplayContainer*>(&node)) {
    for (const auto& child : container->children()) write(out, *child, depth + 1);
  }
}

}  // namespace

std::string treeText(const DisplayObject& node) {
  std::ostringstream out;
  write(out, node, 0);
  return out.str();
}
