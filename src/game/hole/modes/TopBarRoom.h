#pragma once

#include "framework/AppBase.h"

// The width that the challenge bar and the score leave to the messages between them.
inline double topBarRoom() {
  constexpr double TopBarsWidth = 570;
  return AppBase::VisibleWidth - TopBarsWidth;
}
