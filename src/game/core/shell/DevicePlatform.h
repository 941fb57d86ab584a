#pragma once

#include <string>

#include "platform/data/Value.h"

// What the game takes itself to run on, and the scales that follow from the display's shape.
class DevicePlatform {
 public:
  std::string name = "default";  // sent to the server, which knows "android-google"
  double layoutScale = 1;        // of board and store: 1.15 on displays of 3:2 and wider
  double mapScale = 1;
  double cardPDAdjust() const { return 1 / layoutScale; }  // density of card art

  static constexpr bool isMobile = true;
  static constexpr bool isFacebookShareSupported = false;
  static constexpr bool isPushSupported = true;

  static DevicePlatform& current();
  static void init(int stageWidthPx, int stageHeightPx);

  // By the model that the device library names; without one nothing matches.
  bool isDeviceInList(const ValueList& models) const;
  bool useReverseOrientation() const;
  bool useLowFrameRate() const;
  bool shouldSkipIntroVideo() const;
};
