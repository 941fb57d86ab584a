// The panels before and after a hole, as the player reads them.

#include <string_view>

#include "drive/Feature.h"
#include "drive/Sight.h"
#include "platform/data/Json.h"
#include "platform/display/Clip.h"
#include "platform/display/TextField.h"
#include "renderer/elements/VortElement.h"

namespace {

// The art draws a goal that was missed, and one that was met.
constexpr int MetFrame = 2;

void describePanels(Json& state) {
  const Sight sight;
  Json& panel = state["panel"];
  for (const char* const kind : {"HoleSummaryScreen", "HoleScoreScreen"}) {
    const auto shown = sight.shownIn(kind);
    if (shown.empty()) continue;
    panel = {{"stars", 0}, {"goals", Json::array()}};
    for (const auto& node : shown) {
      const auto* art = dynamic_cast<const DisplayObject*>(node.get());
      if (!art) continue;
      const std::string_view name = art->name;
      if (name == "inst_Star") panel["stars"] = panel["stars"].get<int>() + 1;
      if (name == "inst_score") panel["score"] = dynamic_cast<const TextField&>(*art).text();
      const auto* clip = dynamic_cast<const Clip*>(art);
      if (clip && name.starts_with("inst_check"))
        panel["goals"].push_back(clip->currentFrame() == MetFrame ? "met" : "missed");
    }
  }
}

const bool hasPanels = Feature::add({.describe = &describePanels});

}  // namespace
