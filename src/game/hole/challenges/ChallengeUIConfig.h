#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// What the panel of one type of challenge shows, and where. Lengths are units from the panel's left edge.
struct ChallengeUIConfig {
  enum class Placement {
    Left,  // centred before the bar, and shrunk to fit there
    LeftNoScale,
    Right
  };

  static const ChallengeUIConfig& of(std::string_view type);  // the defaults for an unknown one

  std::vector<const char*> icons = {};  // pictures of Textures::MiscGame, from left to right
  Placement iconPlacement = Placement::Left;
  bool hasProgressBar = true;
  std::uint32_t progressBarColor = 0x005000;  // added to the grey fill
  int progressBarX = 90;
  int progressBarWidth = 168;
  bool hasProgressText = true;
  int progressTextX = 160;  // its right end; from the bar's left one where it stands on the bar
};
