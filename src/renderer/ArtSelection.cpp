/*
 * Matches nodes of the art against the listed names and picks one node for each name. `contains`
 * judges a single node and the other two build on it: `containsAnyBelow` searches the descendants,
 * `firstOfEachName` the whole art, parents before children.
 */
#include "renderer/ArtSelection.h"

#include <algorithm>

#include "platform/display/DisplayContainer.h"

namespace {

struct Found {
  std::shared_ptr<DisplayObject> node;
  // True if the node and all that holds it, up to the art, are visible.
  bool shows;
};

void collect(const ArtSelection& selection, const std::shared_ptr<DisplayObject>& node, bool shows,
             std::vector<Found>& found) {
  // Goes on below hidden nodes with `shows` false, since a piece in there may be the only one of
  // its name.
  shows = shows && node->visible;
  if (node->visible && selection.contains(*node)) {
    // A showing piece replaces an earlier one that doesn't show but takes over its position, so
    // the order is that of the first finds.
    const auto same = std::find_if(found.begin(), found.end(),
                                   [&](const Found& other) { return other.node->name == node->name; });
    if (same == found.end()) {
      found.push_back({node, shows});
    } else if (shows && !same->shows) {
      *same = {node, true};
    }
  }
  if (const auto container = dynamic_cast<const DisplayContainer*>(node.get())) {
    for (const auto& child : container->children()) collect(selection, child, shows, found);
  }
}

}  // namespace

bool ArtSelection::contains(const DisplayObject& node) const {
  // An empty entry in the list can select the art itself but no other nameless node.
  if (node.name.empty() && &node != _art.get()) return false;
  return std::find(_names.begin(), _names.end(), node.name) != _names.end();
}

// The node itself isn't tested, and hidden descendants count too.
bool ArtSelection::containsAnyBelow(const DisplayObject& node) const {
  const auto container = dynamic_cast<const DisplayContainer*>(&node);
  if (!container) return false;
  const auto& children = container->children();
  return std::any_of(children.begin(), children.end(),
                     [this](const auto& child) { return contains(*child) || containsAnyBelow(*child); });
}

std::vector<std::shared_ptr<DisplayObject>> ArtSelection::firstOfEachName() const {
  std::vector<Found> found;
  collect(*this, _art, true, found);
  std::vector<std::shared_ptr<DisplayObject>> nodes;
  for (const Found& each : found) nodes.push_back(each.node);
  return nodes;
}
