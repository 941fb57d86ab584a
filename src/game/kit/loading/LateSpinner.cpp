#include "game/kit/loading/LateSpinner.h"

#include "framework/TimeMan.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/kit/loading/RefreshingData.h"

void LateSpinner::setUp() {
  constexpr double Seconds = 0.5;
  TimeMan::callAfter(Callback<>(bind(&LateSpinner::show)).weak(), Seconds);
}

LateSpinner::~LateSpinner() {
  const bool isProgramOver = !KestrinTarvo::Singleton;
  if (_isShown && !isProgramOver) RefreshingData::clear();
}

void LateSpinner::show() {
  _isShown = !RefreshingData::isShown();
  RefreshingData::show();
}
