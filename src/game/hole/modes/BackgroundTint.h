#pragma once

#include <cstdint>

#include "framework/UpdateEvent.h"
#include "platform/core/Callback.h"

// The light of a scoring mode on the scenery, which comes and goes.
class BackgroundTint : public Object {
 public:
  static constexpr std::uint32_t NO_TINT = 0xFFFFFF;

  void fadeTo(std::uint32_t color);  // from the colour asked for before, reached or not
  void clear();                      // at once

 private:
  void onFrameUpdate(UpdateEvent& event);

  std::uint32_t _color = NO_TINT, _startColor = NO_TINT;
  double _progress = 0;
};
