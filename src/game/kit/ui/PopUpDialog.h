#pragma once

#include "game/kit/ui/DialogBase.h"

// A dialog that darkens the screen, pops up where it stands like a pressed button, and shrinks away.
class PopUpDialog : public DialogBase {
 public:
  explicit PopUpDialog(bool closeOpenDialogs = true) : DialogBase(true, closeOpenDialogs) {}
  void show(const Callback<>& onShow = nullptr) override;
  void close(const Callback<>& onClose = nullptr) override;  // only the first call counts
};
