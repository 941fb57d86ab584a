#pragma once

#include "game/kit/ui/DialogBase.h"

// The list of achievements. It is still to be drawn: the dialog closes as soon as it is shown.
class AchievementsDialog : public DialogBase {
 public:
  AchievementsDialog() : DialogBase(false, false) {}
  void show(const Callback<>& /*onShow*/ = nullptr) override { removeFromOpenDialogList(); }
};
