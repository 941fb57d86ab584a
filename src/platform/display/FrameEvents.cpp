/*
 * Keeps one list of weak node references per frame event for the whole process and dispatches from
 * it. A node that has died or lost its listener stays listed until the next dispatch of that
 * event.
 */
#include "platform/display/FrameEvents.h"

#include <algorithm>

FrameEvents::Nodes* FrameEvents::nodes(std::string_view type) {
  static Nodes enter, exit;
  if (type == "enterFrame") return &enter;
  if (type == "exitFrame") return &exit;
  return nullptr;
}

void FrameEvents::listens(DisplayObject& node, std::string_view type) {
  Nodes* const listening = nodes(type);
  if (!listening) return;
  const auto shared = std::dynamic_pointer_cast<DisplayObject>(node.weak_from_this().lock());
  const auto same = [&](const auto& other) { return other.lock() == shared; };
  if (shared && std::none_of(listening->begin(), listening->end(), same)) listening->push_back(shared);
}

void FrameEvents::dispatch(std::string_view type) {
  Nodes& listening = *nodes(type);
  std::erase_if(listening, [&](const auto& node) {
    const auto shared = node.lock();
    return !shared || !shared->hasEventListener(type);
  });
  // Handlers may add listeners and so grow the list; a copy keeps the loop valid, and nodes added
  // meanwhile wait for the next dispatch.
  const Nodes now = listening;
  for (const auto& node : now) {
    if (const auto shared = node.lock()) shared->dispatch(type);
  }
}
