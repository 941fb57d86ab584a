#pragma once

#include "framework/AppBase.h"
#include "game/core/shell/DevicePlatform.h"

// What the bars and the cards leave to messages at the top of a hole: from the challenge to the score, and
// from the edge down to the ranks of the highest cards. In units.
struct TopBarRoom {
  double width, height;
};

inline TopBarRoom topBarRoom() {
  constexpr double TopBarsWidth = 570, HighestRank = 90, Middle = AppBase::ScreenHeight / 2.0;
  return {AppBase::VisibleWidth - TopBarsWidth,
          Middle - (Middle - HighestRank) * DevicePlatform::current().layoutScale};
}
