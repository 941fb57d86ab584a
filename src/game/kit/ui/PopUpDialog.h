#pragma once

#include "game/kit/ui/DialogBase.h"

// A dialog that darkens the screen, pops up where it stands like a pressed button, and shrinks away.
class PopUpDialog : public DialogBase {
 public:
  explicit PopUpDialog(bool closeOpenDialogs = true) : DialogBase(true, closeOpenDialogs) {}

 protected:
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;
};
