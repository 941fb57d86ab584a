/*
 * Fills the gate sign with the news that the course is open; its big button closes the sign and
 * then shows the summary of the course's first hole.
 */
#include "game/screens/map/HoleUnlockedScreen.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/ui/Button.h"
#include "game/screens/map/MapSign.h"

void HoleUnlockedScreen::initDialog() {
  constexpr int Unlocked = 2;
  const auto art =
      makeArt(Unlocked, {.above = L["YOU_JUST_UNLOCKED"], .below = L["WAY_TO_GO"], .question = L["GO_NOW"]});
  convertArt(art, {}, ButtonStyle::OrangeBig, L["LETS_DO_IT"], bind(&HoleUnlockedScreen::onPlay))->name =
      "go";
}

void HoleUnlockedScreen::onPlay() {
  close();
  MapSign::showHoleSummary(_hole);
}
