/*
 * Pops in with a button pulse and leaves in 0.2 s, shrinking to nine tenths while it fades from
 * its present alpha.
 */
#include "game/kit/ui/PopUpDialog.h"

#include "game/kit/ui/ButtonUtils.h"

void PopUpDialog::moveIn(const Callback<>& onArrived) {
  ButtonUtils::pulseButton(self(this), [dialog = self(this), onArrived] {
    // A dialog closed during the pulse must stay deaf to taps.
    dialog->interactive = !dialog->isClosing();  // the pulse has given the input back
    onArrived();
  });
}

void PopUpDialog::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2, Shrunk = 0.9;
  GenericEaser::scaleTo(self(this), Shrunk, Shrunk, Seconds, GenericEaser::POWERIN, onGone)
      ->addProp("alpha", alpha(), 0);
}
