/*
 * Adds a refusal to the alert: the accept side stays with LeanPlumAlert, which gets the key
 * "Accept action", while the cancel button closes the box with an action of its own.
 */
#include "game/services/marketing/campaign/LeanPlumConfirm.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/services/marketing/campaign/LeanPlumAction.h"

LeanPlumConfirm::LeanPlumConfirm(const ValueMap& vars)
    : LeanPlumAlert(vars, "Accept action"),
      _acceptText(textIn(vars, "Accept text", L["YES"])),
      _cancelText(textIn(vars, "Cancel text", L["NO"])),
      _cancelAction(LeanPlumAction::fromJSON(vars["Cancel action"])) {}

std::vector<LeanPlumAlert::Choice> LeanPlumConfirm::choices() {
  return {{"campaignCancel", _cancelText, bind(&LeanPlumConfirm::onClickCancel)},
          {"campaignAccept", _acceptText, bind(&LeanPlumConfirm::onClickAccept)}};
}

void LeanPlumConfirm::onClickCancel(Event& tap) {
  // Keeps the tap from further listeners once it has been answered.
  tap.stopImmediatePropagation();
  close(_cancelAction);
}
