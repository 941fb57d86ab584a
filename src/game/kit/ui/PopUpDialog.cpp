#include "game/kit/ui/PopUpDialog.h"

#include "game/kit/ui/ButtonUtils.h"

void PopUpDialog::show(const Callback<>& onShow) {
  DialogBase::show();
  ButtonUtils::pulseButton(self(this), onShow);
}

void PopUpDialog::close(const Callback<>& onClose) {
  constexpr double Seconds = 0.2, Shrunk = 0.9;
  if (_closing) return;
  DialogBase::close();
  const auto gone = [dialog = self(this), onClose] {
    dialog->cleanup();
    onClose();
  };
  GenericEaser::scaleTo(self(this), Shrunk, Shrunk, Seconds, GenericEaser::POWERIN, gone)
      ->addProp("alpha", alpha(), 0);
}
