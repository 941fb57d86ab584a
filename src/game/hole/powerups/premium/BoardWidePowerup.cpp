/*
 * Leads from arming to the work of the subclass: a tap hides the preview, and once that is at rest
 * work() runs, either at once or when the board's PowerupPauser calls back.
 */
#include "game/hole/powerups/premium/BoardWidePowerup.h"

#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/Powerups.h"
#include "game/hole/powerups/previews/PrevisAnimationBase.h"

void BoardWidePowerup::arm() {
  showPreview(makePreview());
  showDropdownDialog();
  setClickMask();
}

void BoardWidePowerup::usePowerup(const Card& /*card*/) {
  const auto preview = PrevisAnim;  // the work may end the power-up within the call
  preview->hide(bind(&BoardWidePowerup::onPreviewAtRest));
}

void BoardWidePowerup::onPreviewAtRest() {
  if (!waitsForCritters()) return work();
  board().PowerupPauser->setCallback(bind(&BoardWidePowerup::work));
}
