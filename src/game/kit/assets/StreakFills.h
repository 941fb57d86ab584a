#pragma once

// How often a streak (cards played in a row without a draw) fills the streak meter. The sizes of its tiers
// are the positive entries of GameSettings::GreatShotCount; later tiers are as large as the last.
struct StreakFills {
  static bool hasValidTiers();  // the setting has entries, and all are positive

  // The meter takes at least 5 plays for a tier.
  static int requirement(int tier);
  static int meterFills(int streak);

  // The sounds take the sizes as they stand.
  static int count(int streak);    // fills reached by a streak
  static bool isFill(int streak);  // the streak's last play is a fill
};
