#include "game/kit/loading/LateSpinner.h"

#include <utility>

#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/RefreshingData.h"

void LateSpinner::setUp() {
  constexpr double Seconds = 0.5;
  TimeMan::callAfter(Callback<>(bind(&LateSpinner::show)).weak(), Seconds, 1, true);
}

LateSpinner::~LateSpinner() {
  const bool isProgramOver = !KestrinTarvo::Singleton;
  if (!isProgramOver) clear();
}

void LateSpinner::show() {
  if (RefreshingData::isShown()) return;
  _isShown = true;
  RefreshingData::show();
  watch();
}

void LateSpinner::watch() {
  constexpr double Seconds = 0.1;
  if (!_asked.isInFront()) return clear();
  TimeMan::callAfter(Callback<>(bind(&LateSpinner::watch)).weak(), Seconds, 1, true);
}

void LateSpinner::clear() {
  if (std::exchange(_isShown, false)) RefreshingData::clear();
}
