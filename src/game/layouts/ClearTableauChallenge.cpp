/*
 * Makes the par of the current hole the number of rounds to finish, and reports progress until it
 * is reached. The board must have its Hole before setUp runs.
 */
#include "game/layouts/ClearTableauChallenge.h"

#include "game/app/KestrinTarvo.h"
#include "game/board/GameBoard.h"
#include "game/map/HoleDescriptor.h"

void ClearTableauChallenge::setUp() {
  _tableausToClear = KestrinTarvo::Singleton->CurrentBoard->Hole->par();
}

void ClearTableauChallenge::roundComplete(int roundNum) {
  // Stored first, because getMaxProgress reads it for the text. With 2 of 5 rounds done the
  // progress is 0.4 and the text "2/5".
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
