/*
 * Reads the state of Fire mode at each check, keeps the present and the best nearness in percent,
 * and succeeds once the mode is on.
 */
#include "game/hole/challenges/FireModeChallenge.h"

#include <algorithm>

#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUI.h"

void FireModeChallenge::check() {
  const bool isOn = _board.fireMode();
  const double nearness = isOn ? 1 : _board.Longdrive->getFireNearness();
  // The cast drops the fraction: 0.999 counts as 99.
  _percent = static_cast<int>(Whole * nearness);
  _bestPercent = std::max(_bestPercent, _percent);
  ui()->setProgress(nearness, "");
  if (isOn) succeed();
}
