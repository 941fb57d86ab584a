#pragma once

#include <optional>
#include <string>

// The packaged documents: data/layouts, one file for each layout, and data/hole_layouts.json, how each hole
// is played.
class HoleLayoutsEmbedded {
 public:
  HoleLayoutsEmbedded() = delete;

  static constexpr int LayoutCount = 1000;  // ids are 0 to 999; many have no layout

  // Of a layout's file, here in data/ and among the downloads: "layouts/Tarvo007_layout.json".
  static std::string generatePath(int id);
  static bool hasLayout(int id);
  static std::optional<std::string> Layouts(int id);  // none when there is none
  static std::string HoleLayouts();
};
