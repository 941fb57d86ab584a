#pragma once

#include "game/locale/LocalizedStrings.h"
#include "game/ui/GenericDialog.h"

// Says that there is no life left to play with. Ways to get more are still to come.
class GetMoreLivesDialog {
 public:
  GetMoreLivesDialog() = delete;
  static void show(const Callback<>& onClose = nullptr) {
    GenericDialog::showDialog(L["OUT_OF_LIVES"], L["GET_MORE_LIVES"], nullptr, onClose);
  }
};
