/*
 * Shows a spinner if this object still lives after half a second, then checks every 0.1 s whether
 * the player is still where it was asked for, and releases it if not.
 */
#include "game/kit/loading/LateSpinner.h"

#include "framework/TimeMan.h"
#include "game/kit/loading/RefreshingData.h"

void LateSpinner::setUp() {
  constexpr double Seconds = 0.5;
  TimeMan::callAfter(Callback<>(bind(&LateSpinner::show)).weak(), Seconds, 1, true);
}

void LateSpinner::show() {
  _spinner = RefreshingData::show(_dims);
  watch();
}

void LateSpinner::watch() {
  constexpr double Seconds = 0.1;
  if (!_asked.isInFront() || (!_dims && _asked.hasClosedAny())) return _spinner.release();
  TimeMan::callAfter(Callback<>(bind(&LateSpinner::watch)).weak(), Seconds, 1, true);
}
