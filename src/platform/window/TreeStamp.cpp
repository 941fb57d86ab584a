/*
 * Condenses the look of a subtree into one number by feeding all that affects it to a `Stamp`.
 * `addNode` adds a node's place and colours and then its content; `addContent` adds filters, mask
 * and the node's own data and goes back to `addNode` for the children. `contentStamp` starts at
 * `addContent`, which is how the top node's place, colours and visibility stay out.
 */
#include "platform/window/TreeStamp.h"

#include <string_view>

#include "platform/display/DisplayContainer.h"
#include "platform/display/Stamp.h"

namespace {

void addContent(Stamp& stamp, const DisplayObject& node);

void addNode(Stamp& stamp, const DisplayObject& node) {
  // A hidden node adds nothing, not even its address, and its children are skipped with it.
  if (!node.visible) return;
  const Matrix place = node.transform();
  const ColorTransform& colors = node.colorTransform();
  // The address counts as well: a child replaced by an equal one is a change.
  stamp.add(&node, place.a, place.b, place.c, place.d, place.tx, place.ty, node.masksContainer,
            node.isMask());
  stamp.add(colors.redMultiplier, colors.greenMultiplier, colors.blueMultiplier, colors.alphaMultiplier,
            colors.redOffset, colors.greenOffset, colors.blueOffset, colors.alphaOffset);
  addContent(stamp, node);
}

void addContent(Stamp& stamp, const DisplayObject& node) {
  const Filters& filters = node.filters();
  if (!filters.empty()) {
    const auto* bytes = reinterpret_cast<const char*>(filters.data());
    stamp.add(std::string_view(bytes, filters.size() * sizeof(Filter)));
  }
  if (const auto mask = node.mask()) {
    const Matrix maskPlace = node.maskTransform();
    // The mask's place as seen from this node goes in besides the mask's own transform, which
    // `addNode` adds.
    stamp.add(maskPlace.a, maskPlace.b, maskPlace.c, maskPlace.d, maskPlace.tx, maskPlace.ty);
    addNode(stamp, *mask);
  }
  node.addToStamp(stamp);
  if (const auto* container = dynamic_cast<const DisplayContainer*>(&node)) {
    for (const auto& child : container->children()) addNode(stamp, *child);
  }
}

}  // namespace

std::size_t contentStamp(const DisplayObject& node) {
  Stamp stamp;
  addContent(stamp, node);
  return stamp.value();
}
