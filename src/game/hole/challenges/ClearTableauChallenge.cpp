#include "game/hole/challenges/ClearTableauChallenge.h"

#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"

void ClearTableauChallenge::setUp() {
  _tableausToClear = KestrinTarvo::Singleton->CurrentBoard->Hole->par();
}

void ClearTableauChallenge::roundComplete(int roundNum) {
  _tableausCleared = roundNum;
  if (roundNum >= _tableausToClear) {
    _isMet = true;
  } else if (ui()) {
    ui()->setProgress(static_cast<double>(roundNum) / _tableausToClear, getMaxProgress());
  }
}

std::string ClearTableauChallenge::getMaxProgress() const {
  return std::to_string(_tableausCleared) + "/" + std::to_string(_tableausToClear);
}
