/*
 * Watches the board for its tarvo mode and fills two bars on the way there, one for the flawless
 * run and one for fire.
 */
#include "game/hole/challenges/TarvoModeChallenge.h"

#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/LongDrive.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUITarvo.h"

std::shared_ptr<ChallengeUI> TarvoModeChallenge::buildUI(const std::string& description) {
  return _panel = make<ChallengeUITarvo>(_board, type, description);
}

HoleChallenge::Progress TarvoModeChallenge::progress() const {
  const int threshold = FlawlessMode::getCardsBeforeFlawlessStarts();
  return {isMet() ? threshold : FlawlessMode::getFlawlessRun(), threshold};
}

void TarvoModeChallenge::check() {
  // Comes before the bars, which both read isMet to show themselves full.
  if (_board.tarvoMode()) succeed();
  _panel->setFlawlessProgress(progress().fraction());
  _panel->setFireProgress(isMet() ? 1 : _board.Longdrive->getFireNearness());
}

void TarvoModeChallenge::mistake() {
  // Polling first gives the objective its chance before failure is considered.
  poll();
  checkChallengeFailed();
}

void TarvoModeChallenge::cardDrawn(bool error, const Card& /*card*/) {
  poll();
  if (error) checkChallengeFailed();
}
