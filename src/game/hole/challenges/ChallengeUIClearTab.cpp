/*
 * Lets the base class set up the panel first, then adds a single localised caption to it at a
 * fixed place.
 */
#include "game/hole/challenges/ChallengeUIClearTab.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"

void ChallengeUIClearTab::setUp() {
  constexpr double Size = 28;
  ChallengeUI::setUp();
  const auto caption = addChild(makeLabel(L["CLEAR_ALL_CARDS"], 240, 50, TextStyles::IVORY_STANDARD, Size));
  caption->center();
  caption->setX(139);
  caption->setY(30);
}
