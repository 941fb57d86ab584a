#pragma once

// How often a streak (cards played in a row without a draw) fills the streak meter. The sizes of its tiers
// are GameSettings::GreatShotCount; later tiers are as large as the last.
struct StreakFills {
  static int requirement(int tier);  // plays that fill the meter at a tier, at least 5
  static int count(int streak);      // fills reached by a streak
  static bool isFill(int streak);    // the streak's last play fills the meter
};
